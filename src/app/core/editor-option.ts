const dark = window.matchMedia('(prefers-color-scheme: dark)').matches;

/** The one configuration of the rich-text editor. Its menus and markup rules are the editor's own terms. */
export const EditorOption = {
  base_url: '/assets/plugins/hugerte',
  suffix: '.min',
  height: 300,
  content_style: `body { background: ${dark ? '#2e344e' : '#fff'}; }`,
  branding: false,
  statusbar: false,
  browser_spellcheck: true,
  forced_root_block: 'p',
  font_size_formats: '8pt 10pt 12pt 14pt 18pt 24pt 36pt',
  toolbar:
    'fontfamily fontsize | forecolor backcolor | bold italic | alignleft aligncenter alignright alignjustify | image link | bullist numlist | restoredraft',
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
  table_default_styles: { width: '100%' },
  autoresize_bottom_margin: 25,
  autosave_restore_when_empty: false,
  inline_boundaries: true,
  mode: 'textareas',
};
