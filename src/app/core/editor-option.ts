import { withoutScripts } from './markup';

/**
 * The one configuration of the rich-text editor, in its own terms. The files of its plugins are named among
 * the assets in angular.json, too.
 */
export const EditorOption = {
  base_url: '/assets/plugins/hugerte',
  suffix: '.min',
  height: 300,
  plugins: 'autosave image link lists table',
  branding: false,
  statusbar: false,
  browser_spellcheck: true,
  forced_root_block: 'p',
  font_size_formats: '8pt 10pt 12pt 14pt 18pt 24pt 36pt',
  toolbar:
    'fontfamily fontsize | forecolor backcolor | bold italic | alignleft aligncenter alignright alignjustify | image link | bullist numlist | restoredraft',
  // As on phones by itself: elsewhere, what found no room would float over the whole screen until it is put away.
  toolbar_mode: 'scrolling' as const,
  contextmenu: 'link image inserttable | cell row column deletetable | paste',
  removed_menuitems: 'newdocument restoredraft',
  relative_urls: false,
  convert_urls: false,
  remove_script_host: false,
  inline_styles: true,
  verify_html: false,
  cleanup: false,
  apply_source_formatting: false,
  valid_elements: '*[*]',
  valid_children: '+body[style]',
  paste_preprocess: (_: unknown, pasted: { content: string }) => {
    pasted.content = withoutScripts(pasted.content);
  },
  table_default_styles: { width: '100%' },
  autoresize_bottom_margin: 25,
  autosave_ask_before_unload: false,
  autosave_restore_when_empty: false,
  inline_boundaries: true,
};
