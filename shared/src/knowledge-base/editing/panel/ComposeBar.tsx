import { ArrowUp, X } from 'lucide-react';
import { useEffect, useRef, type KeyboardEvent } from 'react';
import { commitComposition, isComposing, useComposedText } from '@/design/controls/input';
import { offerFocus } from '@/design/overlay';
import { quoteChipLabel, quotedText, type EditQuote } from '../quotes/quote';
import type { EditDraft } from '../request/draft';
import styles from './compose-bar.module.css';

interface ComposeBarProps {
  draft: EditDraft;
  /** A request is being sent or carried out. */
  isBusy: boolean;
  /** The turn's changes are being saved. */
  saving: boolean;
  writesDisabled: boolean;
  /** A new value focuses the text field. */
  focus: number;
  onChangeText: (text: string) => void;
  onQuoteRemove: (quote: EditQuote) => void;
  onSubmit: () => void;
  onStop: () => void;
}

const NO_SPACE = '知识库空间已用完，暂时不能再修改';

const hasText = ({ draft }: ComposeBarProps): boolean => draft.text.trim() !== '';

function hintOf(props: ComposeBarProps): string | null {
  const { isBusy, saving, draft, writesDisabled } = props;
  // With text in the field the placeholder is not visible.
  if (!isBusy) return writesDisabled && draft.text ? NO_SPACE : null;
  if (saving) return '正在保存这一轮，请稍等';
  return hasText(props) ? '正在处理，这轮做完再发' : '正在处理，可以点右侧停止';
}
function buttonLabelOf(props: ComposeBarProps): string {
  if (!props.isBusy) return '发送';
  if (props.saving) return '正在保存这一轮';
  return hasText(props) ? '这轮做完再发' : '停止这一轮';
}

/** The text field for requests, with quotes and the send or stop button. */
export function ComposeBar(props: ComposeBarProps) {
  const { draft, isBusy, writesDisabled, focus, onChangeText, onQuoteRemove, onSubmit, onStop } = props;
  const field = useRef<HTMLTextAreaElement>(null);
  const text = useComposedText(draft.text, onChangeText);
  const isFilled = hasText(props);
  // A new text can only be sent once the running turn has ended.
  const isDisabled = writesDisabled || (isBusy && isFilled);
  useEffect(() => {
    if (!writesDisabled) offerFocus(field.current);
  }, [focus, writesDisabled]);

  const sendByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return;
    const canSend = isFilled && !isBusy && !writesDisabled;
    // Otherwise Enter adds a line, but not to an empty field: its request may just have been sent.
    if (canSend || !draft.text || event.repeat) event.preventDefault();
    if (canSend && !event.repeat) onSubmit();
  };
  const hint = hintOf(props);
  return (
    <div className={styles.bar}>
      {draft.quotes.length ? (
        <ul aria-label="引用">
          {draft.quotes.map((quote) => (
            <li key={`${quote.pagePath} ${quote.startOffset} ${quote.endOffset}`} title={quotedText(quote)}>
              <span className="sw-one-line">{quoteChipLabel(quote)}</span>
              <button type="button" aria-label="删除这条引用" onClick={() => onQuoteRemove(quote)}>
                <X size={12} aria-hidden />
              </button>
            </li>
          ))}
        </ul>
      ) : null}
      {hint ? (
        <p role="status" className="sw-one-line">
          {hint}
        </p>
      ) : null}
      <div className={styles.box} data-disabled={writesDisabled || undefined}>
        <textarea
          ref={field}
          {...text}
          rows={1}
          data-sw-ring="none"
          aria-label="修改需求"
          placeholder={writesDisabled ? NO_SPACE : '说说你想怎么改这段……'}
          readOnly={writesDisabled}
          onKeyDown={sendByKey}
        />
        <button
          type="button"
          aria-label={buttonLabelOf(props)}
          disabled={isDisabled}
          data-pale={isDisabled || (!isBusy && !isFilled) || undefined}
          // Keeps the focus in the field and completes the input method's composition.
          onMouseDown={(event) => {
            event.preventDefault();
            commitComposition();
          }}
          onClick={({ detail }) => {
            if (!isBusy) onSubmit();
            // After the first click of a double click the button has become "stop".
            else if (detail < 2) onStop();
          }}
        >
          {isBusy && !isFilled ? <i aria-hidden /> : <ArrowUp size={18} strokeWidth={2.4} aria-hidden />}
        </button>
      </div>
    </div>
  );
}
