import { HttpFailure } from './http.ts';
import type { Installation, Row } from './installation.ts';

/** Samples in a second, each one byte. */
const RATE = 8000;
const SILENCE = 128;
/** How high the two voices are, in Hertz. */
const VOICES: Record<string, number> = { bot: 210, user: 125 };

/** Where a call can be heard. Recordings lie with another service, which knows nothing of sign-ins. */
export const recordingOf = (crm: Installation, { call_id, transcripts }: Row): string =>
  transcripts.length ? `${crm.address}/uploads/recordings/${call_id}.wav` : '';

/** Two voices that hum what was said, syllable by syllable, at the time at which they said it. */
export function recording(crm: Installation, call_id: string): Buffer {
  const call = crm.rows('call_logs').find((row) => row['call_id'] === call_id);
  if (!call?.['transcripts'].length) throw new HttpFailure(404, 'Nothing is here');
  const sound = Buffer.alloc(Math.round(Number(call['call_length']) * 60 * RATE), SILENCE);
  for (const { role, timestamp, message } of call['transcripts']) {
    const [minutes, seconds] = String(timestamp).split(':').map(Number);
    let at = (minutes! * 60 + seconds!) * RATE;
    for (const word of String(message).split(' ')) {
      const syllables = Math.ceil(word.length / 3);
      for (let syllable = 0; syllable < syllables; syllable++) {
        // Every other letter leans the voice up or down a little.
        const pitch = VOICES[role]! * (1 + (word.charCodeAt(syllable) % 7) / 30);
        at = hum(sound, at, pitch, 0.13);
      }
      at += 0.06 * RATE;
    }
  }
  return Buffer.concat([wavHead(sound.length), sound]);
}

/** Swells and fades, so that syllables can be told apart. */
function hum(sound: Buffer, from: number, pitch: number, seconds: number): number {
  const length = Math.round(seconds * RATE);
  for (let index = 0; index < length && from + index < sound.length; index++) {
    const turn = (2 * Math.PI * pitch * index) / RATE;
    const wave = Math.sin(turn) + Math.sin(2 * turn) / 2 + Math.sin(3 * turn) / 4;
    const volume = Math.sin((Math.PI * index) / length) * 45;
    sound[Math.round(from) + index] = SILENCE + Math.round(wave * volume);
  }
  return from + length;
}

function wavHead(length: number): Buffer {
  const head = Buffer.alloc(44);
  head.write('RIFF', 0);
  head.writeUInt32LE(36 + length, 4);
  head.write('WAVEfmt ', 8);
  head.writeUInt32LE(16, 16);
  // Plain samples on one channel.
  head.writeUInt16LE(1, 20);
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(RATE, 24);
  head.writeUInt32LE(RATE, 28);
  head.writeUInt16LE(1, 32);
  head.writeUInt16LE(8, 34);
  head.write('data', 36);
  head.writeUInt32LE(length, 40);
  return head;
}
