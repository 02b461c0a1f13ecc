/**
 * Lets the compiler take imports of SVG files as strings, and the Lottie player without types.
 */
declare module '*.svg' {
  const markup: string;
  export default markup;
}
declare module 'lottie-web/build/player/esm/lottie_light.min.js';
