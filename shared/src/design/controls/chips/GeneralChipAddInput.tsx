/*
 * Edits a list of short texts that the parent owns: chips show the values, and an input holds the
 * draft of the next one. Typed text passes through useComposedText and is then either kept as the
 * draft or, if it ends in a comma, committed. Enter, blur and the add button also lead to commit,
 * which empties the draft and calls onAdd. Since blur commits, much of the mouse handling exists
 * to keep the focus in the field.
 */
import { Plus, X } from 'lucide-react';
import { useRef, useState, type MouseEvent } from 'react';
import face from '../field-face.module.css';
import { commitComposition, isComposing } from '../input/composition';
import { useFieldAttributes } from '../input/field-context';
import { inputMode, toHalfWidth, type KeyboardType } from '../input/keyboard-type';
import { useComposedText } from '../input/useComposedText';
import { GeneralPressable } from '../pressable/GeneralPressable';
import { noWebTabStop } from '../pressable/no-web-tab-stop';
import { classes } from '../style';
import { Tooltip } from '../tooltip';
import styles from './chips.module.css';

/** An ASCII or full-width comma at the end of a text. */
export const COMMA_DELIMITER_REGEX = /[,，]$/;
export const CHIP_INPUT_HINT = '输入内容后按「,」或点击右侧「添加」按钮确认，可继续输入多个';
export const ADD_BUTTON_EMPTY_TOOLTIP = '请先输入内容，再点击添加';

export interface GeneralChipAddInputProps {
  /** The entries, without duplicates. */
  values: readonly string[];
  placeholder?: string;
  /** An empty text or null shows no hint. */
  hint?: string | null | undefined;
  ariaLabel?: string;
  keyboardType?: KeyboardType;
  hasError?: boolean;
  readOnly?: boolean;
  /**
   * Receives trimmed, non-empty text, but it may already be in the list. The parent has to drop
   * duplicates, since the texts serve as React keys.
   */
  onAdd: (text: string) => void;
  onRemove: (text: string) => void;
}

/** An input for a list of short texts. A comma, Enter, blur or the button turns the typed text into a chip. */
export function GeneralChipAddInput({
  values,
  placeholder = '',
  hint = CHIP_INPUT_HINT,
  ariaLabel,
  keyboardType = 'default',
  hasError = false,
  readOnly = false,
  onAdd,
  onRemove,
}: GeneralChipAddInputProps) {
  const field = useRef<HTMLInputElement>(null);
  const [draft, setDraft] = useState('');
  const frame = useFieldAttributes(ariaLabel);

  // The draft is cleared first, even if nothing is added. A blur that follows a comma or Enter
  // therefore finds an empty field and does not add the entry twice.
  const commit = (text = draft) => {
    setDraft('');
    // ' ab , ' becomes 'ab ,', then 'ab ' and finally 'ab'. Only one comma is cut, so 'a,,' gives
    // 'a,', and a lone comma gives an empty text that is not added.
    const entry = text.trim().replace(COMMA_DELIMITER_REGEX, '').trimEnd();
    if (entry) onAdd(entry);
  };
  // Tests only the end of the text, so pasted text with commas inside stays whole in the draft.
  const composed = useComposedText(draft, (typed) => {
    // The conversion comes before the comma test, so the test and the draft both see the converted
    // text.
    const text = toHalfWidth(typed, keyboardType);
    if (COMMA_DELIMITER_REGEX.test(text)) commit(text);
    else setDraft(text);
  });

  if (readOnly)
    return (
      <div className={classes(face['face'], styles['box'], face['readOnly'])}>
        {values.map((text) => (
          <span key={text} className={styles['chip']}>
            <span className={styles['text']}>{text}</span>
          </span>
        ))}
        {values.length === 0 ? <span className={styles['none']}>—</span> : null}
      </div>
    );

  // A press on the empty part of the box must not take the focus from the field, which would commit its text.
  const keepFocus = (event: MouseEvent) => {
    // Presses on real controls pass through; without this the remove and add buttons and the input
    // itself would not react.
    if ((event.target as Element).closest('button,input,textarea,[role=button]')) return;
    // Preventing the default of mousedown stops the browser from moving the focus. The handler
    // also runs for click, both in the capture phase, so stopPropagation keeps these events from
    // the elements inside the box.
    event.preventDefault();
    event.stopPropagation();
    field.current?.focus();
  };
  // Looks at the text shown in the input rather than at the draft, so the button can be pressed
  // while a composition is open.
  const blank = composed.value.trim() === '';
  return (
    <div className={styles['whole']}>
      <div
        className={classes(face['face'], styles['box'], hasError && face['wrong'])}
        onMouseDownCapture={keepFocus}
        onClickCapture={keepFocus}
      >
        {values.map((text) => (
          <span key={text} className={styles['chip']}>
            <span className={styles['text']}>{text}</span>
            <GeneralPressable
              className={styles['remove']}
              accessibilityLabel={`移除${text}`}
              webDomProps={noWebTabStop}
              onPress={() => onRemove(text)}
            >
              <X size={16} aria-hidden />
            </GeneralPressable>
          </span>
        ))}
        <span className={styles['entry']}>
          <input
            {...frame}
            {...composed}
            ref={field}
            className={styles['input']}
            data-sw-ring="none"
            placeholder={values.length === 0 ? placeholder : undefined}
            inputMode={inputMode(keyboardType)}
            autoCapitalize="none"
            autoCorrect="off"
            spellCheck={false}
            onBlur={(event) => commit(event.currentTarget.value)}
            onKeyDown={(event) => {
              // During a composition these keys belong to the input method, for example Enter to
              // accept a candidate.
              if (isComposing(event) || !['Enter', ',', '，'].includes(event.key)) return;
              // Keeps the comma out of the field, and stops Enter from submitting a surrounding
              // form.
              event.preventDefault();
              // Reads the element's own value, which does not depend on the draft of the last
              // render.
              commit(event.currentTarget.value);
            }}
          />
          <Tooltip content={blank ? ADD_BUTTON_EMPTY_TOOLTIP : null} delay={200}>
            <GeneralPressable
              className={styles['add']}
              hoverType="opacity"
              disabledOpecity={0.3}
              disabled={blank}
              accessibilityLabel={`添加${ariaLabel ?? ''}`}
              // The field keeps the focus, so that the next entry can follow at once.
              webDomProps={{
                // Without a blur nothing else would finish an open composition, so it is committed
                // here, on mousedown, before onPress reads the draft.
                onMouseDown: (event) => {
                  event.preventDefault();
                  commitComposition();
                },
              }}
              onPress={() => commit()}
            >
              <Plus size={14} aria-hidden />
              添加
            </GeneralPressable>
          </Tooltip>
        </span>
      </div>
      {hint ? <div className={styles['hint']}>{hint}</div> : null}
    </div>
  );
}
