import { RefreshCw } from 'lucide-react';
import { useRef, useState, type CSSProperties } from 'react';
import { useEventTracking } from '@/core/tracking';
import { useOnLayout } from '@/design/controls/layout-event';
import { GeneralPressable } from '@/design/controls/pressable';
import { emitCrossPlatformEvent } from '@/platform/events';
import { EventTrackingKeys } from '../event-tracking-keys';
import { getPromptText, type QuickPromptItem } from './api';
import { categoryOf } from './categories';
import styles from './quick-prompts.module.css';
import { useQuickPrompts } from './use-quick-prompts';

interface Props {
  /** The prompts are animated again when the chat changes. */
  selectedConversationId: number;
  onUrlPreview(link: { url: string; title: string }): void;
}

/** Quick prompts. A press fills the composer or opens a web page. */
export function PrebuiltPromptButtons({ selectedConversationId, onUrlPreview }: Props) {
  const { items, batchNumber, isSettled, isRefreshing, refresh } = useQuickPrompts();
  const { trackEvent } = useEventTracking();
  const box = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(0);
  // Keeps the height, so that a shorter batch moves nothing.
  useOnLayout(box, ({ nativeEvent: { layout } }) => setHeight(layout.height));

  const press = (item: QuickPromptItem) => {
    const { id, title, item_type } = item;
    trackEvent(EventTrackingKeys.PRESET_PROMPT_CLICK, { id, title, item_type });
    const url = item.link_url?.trim();
    const prompt = getPromptText(item);
    if (item_type === 'LINK') {
      if (url) onUrlPreview({ url, title });
    } else if (prompt) emitCrossPlatformEvent('setPrebuildPrompt', { prompt });
  };
  return (
    <div
      ref={box}
      className={styles.prompts}
      style={{ minHeight: height || undefined }}
      data-quick-prompts={isSettled ? 'settled' : 'loading'}
      data-exchanged={batchNumber > 1 || undefined}
    >
      {items.map((item, index) => {
        const { label, color, Icon } = categoryOf(item.type_ext);
        return (
          <GeneralPressable
            key={`${selectedConversationId} ${batchNumber} ${item.id}`}
            className={styles.chip}
            style={{ '--at': index } as CSSProperties}
            onPress={() => press(item)}
          >
            <span className={styles.badge} style={{ '--tint': color } as CSSProperties}>
              <Icon size={16} aria-hidden />
              {label}
            </span>
            <span className={styles.title} data-highlighted={item.is_highlighted || undefined}>
              {item.title}
            </span>
          </GeneralPressable>
        );
      })}
      {items.length ? (
        <button
          type="button"
          className={styles.more}
          aria-disabled={isRefreshing}
          onClick={() => void refresh()}
        >
          <RefreshCw size={14} aria-hidden />
          换一批
        </button>
      ) : null}
    </div>
  );
}
