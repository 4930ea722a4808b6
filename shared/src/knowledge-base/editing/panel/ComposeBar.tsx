import { ArrowUp, X } from 'lucide-react';
import { useEffect, useRef, type KeyboardEvent } from 'react';
import { commitComposition, isComposing, useComposedText } from '@/design/controls/input';
import { isFieldInUse } from '@/design/overlay';
import { quoteChipLabel } from '../quotes/draft';
import { wordsOf, type EditDraft, type EditQuote } from '../quotes/quote';
import styles from './compose-bar.module.css';

interface ComposeBarProps {
  draft: EditDraft;
  /** A turn is running. */
  sending: boolean;
  /** The text has not been taken yet, but is what is being sent. */
  isOnItsWay: boolean;
  /** What it has written is being saved. */
  saving: boolean;
  writesDisabled: boolean;
  /** Another number gives the focus to the text. */
  focus: number;
  onChangeText: (text: string) => void;
  onRemoveQuote: (quote: EditQuote) => void;
  onSubmit: () => void;
  onStop: () => void;
}

const NO_SPACE = '知识库空间已用完，暂时不能再修改';

const hasNewText = ({ draft, isOnItsWay }: ComposeBarProps): boolean =>
  draft.text.trim() !== '' && !isOnItsWay;

function hintOf(props: ComposeBarProps): string | null {
  const { sending, saving, draft, writesDisabled } = props;
  // Words that are there already hide the placeholder.
  if (!sending) return writesDisabled && draft.text ? NO_SPACE : null;
  if (saving) return '正在保存这一轮，请稍等';
  return hasNewText(props) ? '正在处理，这轮做完再发' : '正在处理，可以点右侧停止';
}
function buttonLabelOf(props: ComposeBarProps): string {
  if (!props.sending) return '发送';
  if (props.saving) return '正在保存这一轮';
  return hasNewText(props) ? '这轮做完再发' : '停止这一轮';
}

/** Where the user says what is to be changed. */
export function ComposeBar(props: ComposeBarProps) {
  const { draft, sending, writesDisabled, focus, onChangeText, onRemoveQuote, onSubmit, onStop } = props;
  const field = useRef<HTMLTextAreaElement>(null);
  const text = useComposedText(draft.text, onChangeText);
  const hasText = hasNewText(props);
  const isWaiting = sending && hasText;
  useEffect(() => {
    // A new conversation takes a while to begin.
    if (!writesDisabled && !isFieldInUse()) field.current?.focus({ preventScroll: true });
  }, [focus, writesDisabled]);

  const sendByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return;
    // The second press of a double one would begin the next request with an empty line.
    if (!draft.text) event.preventDefault();
    if (sending || !hasText || writesDisabled) return;
    event.preventDefault();
    onSubmit();
  };
  const hint = hintOf(props);
  return (
    <div className={styles.bar}>
      {draft.quotes.length ? (
        <ul aria-label="引用">
          {draft.quotes.map((quote) => (
            <li key={`${quote.pagePath} ${quote.startOffset} ${quote.endOffset}`} title={wordsOf(quote)}>
              <span className="sw-one-line">{quoteChipLabel(quote)}</span>
              <button type="button" aria-label="删除这条引用" onClick={() => onRemoveQuote(quote)}>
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
      <div className={styles.box} data-off={writesDisabled || undefined}>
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
          disabled={writesDisabled || isWaiting}
          data-pale={writesDisabled || isWaiting || !(sending || hasText) || undefined}
          // The focus stays in the text, whose last word may not be finished yet.
          onMouseDown={(event) => {
            event.preventDefault();
            commitComposition();
          }}
          onClick={({ detail }) => {
            if (!sending) onSubmit();
            // The second press of a double one finds the button changed.
            else if (detail < 2) onStop();
          }}
        >
          {sending && !hasText ? <i aria-hidden /> : <ArrowUp size={18} strokeWidth={2.4} aria-hidden />}
        </button>
      </div>
    </div>
  );
}
