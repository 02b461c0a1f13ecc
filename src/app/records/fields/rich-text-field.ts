import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { EditorComponent, HUGERTE_SCRIPT_SRC } from '@hugerte/hugerte-angular';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslateLoader } from '@ngx-translate/core';
import type { Editor } from 'hugerte';
import { catchError, of } from 'rxjs';
import { Appearance } from '../../core/appearance';
import { AuthenticationService } from '../../core/authentication.service';
import { EditorOption } from '../../core/editor-option';
import { LanguageService } from '../../core/language.service';
import { keepWords } from '../../core/markup';
import { type TextKey, Texts } from '../../core/texts';
import type { Id } from '../../core/values';
import { DRAFT_LASTS, removeDrafts } from './drafts';
import { Field, field, formAround } from './field';
import { FieldLabel } from './field-label';

/** Words of the editor that the app has, too. The others are in the translation files of their own. */
const SHARED_WORDS: Record<string, TextKey> = {
  Cancel: 'cancel',
  Close: 'close',
  Copy: 'copy',
  Edit: '_edit',
  No: 'no',
  OK: 'ok',
  Save: 'save',
  'Select...': 'select',
  Title: 'title',
  Yes: 'yes',
};

/**
 * Formatted text, held as markup. The editor writes all markup anew in its own way, so the form keeps the
 * text that it was given until somebody changes it.
 */
@Component({
  selector: 'app-rich-text-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldLabel, EditorComponent],
  hostDirectives: [field],
  viewProviders: formAround,
  providers: [{ provide: HUGERTE_SCRIPT_SRC, useValue: `${EditorOption.base_url}/hugerte.min.js` }],
  template: `
    <p class="small"><app-field-label /></p>
    <!-- What is written before the editor stands would go as it begins. -->
    <div [inert]="!editor()">
      @if (words()) {
        <editor
          [init]="options()"
          (onInit)="start($event.editor)"
          (onChange)="read($event.editor)"
          (onInput)="read($event.editor)"
          (onUndo)="read($event.editor)"
          (onRedo)="read($event.editor)"
          (onBlur)="field.control.markAsTouched()"
        />
      }
    </div>
  `,
  styleUrl: './rich-text-field.css',
  // The editor draws itself.
  encapsulation: ViewEncapsulation.None,
})
export class RichTextField {
  protected readonly field = inject(Field);
  private readonly isDark = inject(Appearance).isDark();
  private readonly session = inject(AuthenticationService);
  private readonly texts = inject(Texts);
  private readonly language = inject(LanguageService).lang.value;

  /** The editor takes its words when it starts. If they can't be read, it speaks English. */
  protected readonly words = toSignal(
    inject(TranslateLoader)
      .getTranslation(`editor/${this.language}`)
      .pipe(catchError(() => of({}))),
  );

  /** The record that the text belongs to, unless it is new: no other is offered its draft. */
  readonly record = input.required<Id | undefined>();

  /** Nobody is offered what somebody else has written on the same phone. */
  private readonly writer = `${this.session.IDENTIFIER}-${this.session.auth?.data.staffid}`;

  protected readonly editor = signal<Editor | undefined>(undefined);
  /** The text as the form holds it. */
  private text?: string;
  private given = '';
  /** What the editor made of the given text. */
  private rewritten = '';

  constructor() {
    // The editor's dialogs lie outside a modal that holds it, and one must be able to write in them.
    const frame = inject(IonModalToken, { optional: true });
    if (frame) frame.focusTrap = false;
    effect(() => {
      const editor = this.editor();
      const text = String(this.field.value() ?? '');
      if (editor && text !== this.text) this.show(editor, text);
    });
  }

  protected readonly options = computed(() => ({
    ...EditorOption,
    skin: this.isDark ? 'oxide-dark' : 'oxide',
    content_css: this.isDark ? 'dark' : 'default',
    // Each paragraph reads in its own direction, as where the text is shown.
    content_style: `
      body { background: ${this.isDark ? '#2e344e' : '#fff'}; }
      body, body * { unicode-bidi: plaintext; }
      body[dir='rtl'] { text-align: right; }`,
    iframe_aria_text: this.field.title(),
    language: this.language,
    setup: (editor: Editor) => this.teach(editor),
    autosave_prefix: `${this.writer}-{path}-${this.field.name()}-${this.record() ?? ''}-`,
  }));

  private teach(editor: Editor): void {
    const shared = Object.entries(SHARED_WORDS).map(([word, key]) => [word, this.texts.of(key)]);
    editor.editorManager.addI18n(this.language, {
      ...this.words(),
      ...Object.fromEntries(shared),
      _dir: document.dir,
    });
  }

  protected start(editor: Editor): void {
    // Browsers let the tabulator key into whatever scrolls, and the editor's toolbar doesn't let it out again.
    const toolbar = editor.getContainer().querySelector<HTMLElement>('.tox-toolbar--scrolling');
    if (toolbar) toolbar.tabIndex = -1;
    editor.on('remove', () => forgetEditors(editor));
    removeDrafts(DRAFT_LASTS);
    this.editor.set(editor);
  }

  protected read(editor: Editor): void {
    const now = editor.getContent();
    const text = now === this.rewritten ? this.given : now;
    if (text === this.text) return;
    this.text = text;
    this.field.choose(text);
  }

  private show(editor: Editor, text: string): void {
    this.text = this.given = text;
    editor.setContent(keepWords(text));
    this.rewritten = editor.getContent();
    // Without a first level, the editor would not tell of the first thing that a button does to the text.
    editor.undoManager.reset();
  }
}

/**
 * For each editor the plugin that keeps drafts listens for the end of the app, and never stops. That would hold
 * every editor that was ever open, with the screen around it.
 */
function forgetEditors({ editorManager }: Editor): void {
  if (!editorManager.get().length) editorManager.off('BeforeUnload');
}
