import { getSchema, type Editor } from '@tiptap/core';
import { EditorContent, useEditor, useEditorState } from '@tiptap/react';
import { useEffect, useState, type CSSProperties } from 'react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { useFieldAttributes } from '@/design/controls/input/field-context';
import { classes } from '@/design/controls/style';
import { useThemeColorsSafe } from '@/design/theme/use-theme';
import { LIGHT_COLORS } from '@/design/tokens';
import { useStableFunctions } from '@/platform/stable';
import { useLatest } from '@/platform/use-latest';
import { resolveStoredImageSrc } from '../signature/stored-image';
import { buildExtensions } from './build-extensions';
import { RichTextEditorContext } from './editor-context';
import { editorEvents } from './editor-events';
import { EMAIL_BASIC_FEATURES, type RichTextEditorProps } from './editor-props';
import './rich-text-editor.css';
import { hasColors } from './has-colors';
import { SelectionBar } from './SelectionBar';
import { storedContent } from './stored-content';
import { Toolbar } from './Toolbar';
import { toolbarButtons } from './toolbar-buttons';
import { useLinkDialog } from './use-link-dialog';
import { usePictures } from './use-pictures';
import { useStoredContent } from './use-stored-content';

/**
 * Enabled markdown shortcuts. Inline and quote shortcuts are disabled: "60 * 40 * 30 cm", "LED__A__" and "> 100 pcs"
 * are text.
 */
const TYPED_RULES = ['bulletList', 'orderedList', 'codeBlock', 'horizontalRule'];
const PASTED_RULES = ['link'];

/** Identifies the configuration by content, as callers often pass new arrays; a different one requires a new engine. */
const engineKey = ({ features = EMAIL_BASIC_FEATURES, extraExtensions = [] }: RichTextEditorProps): string =>
  [...features, ...extraExtensions.map((extension) => extension.name)].join(' ');

/**
 * Creates the configuration with the current value as initial content; later values are applied by `useStoredContent`.
 */
function createEngine(props: RichTextEditorProps) {
  const extensions = buildExtensions(props);
  const content = storedContent(props).read(props.value, getSchema(extensions));
  return { key: engineKey(props), extensions, content };
}

export default function RichTextEditorSurface(props: RichTextEditorProps) {
  const {
    placeholder = '',
    readOnly = false,
    disabled = false,
    autoFocus = false,
    features = EMAIL_BASIC_FEATURES,
    extraInsertActions,
    onPickImage,
    onWarning,
    resolveImageSrc = resolveStoredImageSrc,
    hasError = false,
  } = props;
  const editable = !readOnly && !disabled;
  const [engine, setEngine] = useState(() => createEngine(props));
  if (engine.key !== engineKey(props)) setEngine(createEngine(props));

  const latest = useLatest(props);
  const actions = useStableFunctions({
    reportComposedText: () => stored.reportComposedText(),
    finishComposition: () => stored.finishComposition(),
    editLink: () => editLink(),
    openLink: (href: string) => openLink(href),
    insertImages: (files: File[]) => void pictures.insert(files),
  });
  const [editorProps] = useState(() => editorEvents(() => latest.current, actions));

  const editor = useEditor(
    {
      extensions: engine.extensions,
      content: engine.content,
      editable,
      editorProps,
      enableInputRules: TYPED_RULES,
      enablePasteRules: PASTED_RULES,
      onUpdate: () => stored.report(),
      onTransaction: ({ transaction }) => {
        // Redoing a paste inserts embedded images again.
        if (transaction.getMeta('uiEvent') || transaction.getMeta('history$'))
          pictures.uploadPastedImages(transaction);
      },
      onFocus: () => props.onFocus?.(),
      onBlur: () => props.onBlur?.(),
    },
    [engine],
  );
  const stored = useStoredContent(editor, props);
  const { dialog, editLink, askImageHref } = useLinkDialog(editor);
  const openLink = useOpenExternalUrl();
  useEffect(() => {
    if (editor.isEditable !== editable) editor.setEditable(editable, false);
    if (editable && autoFocus) editor.commands.focus('end');
  }, [editor, editable, autoFocus]);

  const field = useFieldAttributes(props.editorLabel);
  useSurfaceAttributes(editor, {
    ...field,
    role: 'textbox',
    // Overrides the Chinese of the page: Chinese fonts have full-width quotes, but most mails are in other languages.
    lang: '',
    'aria-multiline': true,
    'aria-readonly': !editable,
    'aria-invalid': hasError || field['aria-invalid'],
    'aria-placeholder': placeholder || undefined,
  });

  const pictures = usePictures(editor, props);
  const context = {
    readOnly: !editable,
    changeImage: onPickImage && pictures.change,
    onEditHref: props.onEditHref ?? askImageHref,
    onWarning,
    resolveImageSrc,
    imageOptions: pictures.options,
  };
  // Lists and boxes are visible also without text.
  const isEmpty = useEditorState({
    editor,
    selector: ({ editor: { state } }) =>
      state.doc.children.every((block) => block.isTextblock && !block.childCount),
  });
  const needsLightBackground = useEditorState({
    editor,
    selector: ({ editor: { state } }) => hasColors(state.doc),
  });

  return (
    <RichTextEditorContext value={context}>
      <div
        className={classes(
          'rich-text-editor',
          props.frameless && 'rich-text-editor-frameless',
          readOnly && 'rich-text-editor-readonly',
          hasError && 'rich-text-editor-error',
        )}
        style={useEditorStyle(props)}
        data-debug-id={props.debugId}
      >
        {editable ? (
          <Toolbar
            editor={editor}
            buttons={toolbarButtons(features, onPickImage !== undefined, extraInsertActions)}
            onLink={editLink}
            onImage={() => void pictures.insert()}
          />
        ) : null}
        <div
          className={classes('rich-text-editor-scroller', needsLightBackground && 'rich-text-editor-paper')}
          style={needsLightBackground ? textColors(LIGHT_COLORS) : undefined}
          onLoadCapture={pictures.removeIfInvisible}
        >
          {isEmpty && editable && placeholder ? (
            <div className="rich-text-editor-placeholder" aria-hidden>
              {placeholder}
            </div>
          ) : null}
          <EditorContent editor={editor} />
          {editable ? <SelectionBar editor={editor} /> : null}
        </div>
      </div>
      {dialog}
    </RichTextEditorContext>
  );
}

/** Sets attributes of the editable element, which is created by the engine and not by React. */
function useSurfaceAttributes(
  editor: Editor,
  attributes: Record<string, string | boolean | undefined>,
): void {
  useEffect(() => {
    if (editor.isDestroyed) return;
    const surface = editor.view.dom;
    surface.classList.add('rich-text-editor-surface');
    for (const [name, attribute] of Object.entries(attributes)) {
      if (attribute === undefined) surface.removeAttribute(name);
      else surface.setAttribute(name, String(attribute));
    }
  });
}

/** CSS variables for the colours of the text. */
const textColors = (colors: typeof LIGHT_COLORS) =>
  ({
    '--rt-text': colors.TEXT_1,
    '--rt-link': colors.LINK_1,
    '--rt-border': colors.BORDER_1,
    '--rt-quote': colors.TEXT_2,
    '--rt-placeholder': colors.TEXT_PLACEHOLDER,
    '--rt-code-bg': colors.BG_2,
  }) as CSSProperties;

function useEditorStyle({ minHeight, maxHeight }: RichTextEditorProps): CSSProperties {
  const colors = useThemeColorsSafe();
  return {
    ...textColors(colors),
    '--rt-surface': colors.BG_1,
    '--rt-toolbar': colors.BG_2,
    '--rt-hover': colors.BG_2,
    '--rt-active': colors.BG_2,
    '--rt-danger': colors.RED,
    '--rt-muted': colors.TEXT_2,
    '--rt-min-height': minHeight === undefined ? undefined : `${minHeight}px`,
    '--rt-max-height': maxHeight === undefined ? undefined : `${maxHeight}px`,
  } as CSSProperties;
}
