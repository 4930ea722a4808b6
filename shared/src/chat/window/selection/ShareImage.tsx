import { pause } from '@/platform/pause';
import { useEffect, useMemo, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { Spinner } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone, useToast } from '@/design/theme';
import {
  captureShareImageStack,
  SHARE_IMAGE_CAPTURE_DOM_ID,
  WEB_CAPTURE_OFFSCREEN_LEFT_PX,
} from '@/platform/capture';
import { nativeServices } from '@/platform/native-services';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import type { ChatMessage } from '@/conversation/types';
import { MessageBubble } from '../bubble/MessageBubble';
import { ChatViewContext, useChatView } from '../chat-view';
import { savePicture } from './save-picture';
import styles from './share-image.module.css';

/** Cards and formulas change their size after the first render. */
const SETTLE_MS = 120;
/** Diagrams are rendered one after the other; a missing one must not block the image. */
const MAX_DIAGRAMS_MS = 20_000;

/** Widens the layout for content that scrolls horizontally, because an image cannot be scrolled. */
function expandScrollAreas(stage: HTMLElement): void {
  const hiddenWidths = [...stage.querySelectorAll('*')]
    .filter((part) => /auto|scroll/.test(getComputedStyle(part).overflowX))
    .map((part) => part.scrollWidth - part.clientWidth);
  const maxHiddenWidth = Math.max(0, ...hiddenWidths);
  if (maxHiddenWidth) stage.style.width = `${stage.offsetWidth + maxHiddenWidth}px`;
}

async function waitForDiagrams(stage: HTMLElement): Promise<void> {
  const end = Date.now() + MAX_DIAGRAMS_MS;
  while (stage.querySelector('[aria-busy="true"]') && Date.now() < end) await pause(SETTLE_MS);
}

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));

interface ShareImageProps {
  /** Oldest first. */
  messages: readonly ChatMessage[];
  /** Called when the user has closed the preview, or when creating the image has failed. */
  onEnd(outcome: 'seen' | 'failed'): void;
}

/** Creates one tall image of the messages, shows a preview and saves it. */
export function ShareImage({ messages, onEnd }: ShareImageProps) {
  const [picture, setPicture] = useState<string | null>(null);
  return picture === null ? (
    <MessageShareImageCaptureLayer
      messages={messages}
      onCaptured={setPicture}
      onFailed={() => onEnd('failed')}
    />
  ) : (
    <ShareImagePreviewModal picture={picture} onClose={() => onEnd('seen')} />
  );
}

interface MessageShareImageCaptureLayerProps {
  messages: readonly ChatMessage[];
  onCaptured(picture: string): void;
  onFailed(): void;
}

/** Renders the messages outside the viewport while the image is captured. */
function MessageShareImageCaptureLayer({
  messages,
  onCaptured,
  onFailed,
}: MessageShareImageCaptureLayerProps) {
  const host = useRef<HTMLDivElement>(null);
  const setGlobalLoading = useNavigationUIContext((state) => state.setGlobalLoading);
  const toast = useToast();
  const view = useChatView();
  const exportView = useMemo(
    () => ({ ...view, exportMode: true, composerInterrupt: null, disableWalkit: true }),
    [view],
  );
  const callbacks = useRef({ onCaptured, onFailed, toast });
  useEffect(() => {
    let isCurrent = true;
    const capture = async () => {
      try {
        await nextFrame();
        await nextFrame();
        await pause(SETTLE_MS);
        if (host.current) await waitForDiagrams(host.current);
        if (host.current) expandScrollAreas(host.current);
        const picture = isCurrent ? await captureShareImageStack(host) : '';
        if (isCurrent) callbacks.current.onCaptured(picture);
      } catch (error) {
        console.error('generateShareImageFromMessages', error);
        if (!isCurrent) return;
        callbacks.current.toast.error('生成分享图片失败');
        callbacks.current.onFailed();
      }
    };
    setGlobalLoading(true);
    void capture();
    return () => {
      isCurrent = false;
      setGlobalLoading(false);
    };
  }, [setGlobalLoading]);
  return createPortal(
    <div
      ref={host}
      id={SHARE_IMAGE_CAPTURE_DOM_ID}
      className={styles.stage}
      style={{ left: WEB_CAPTURE_OFFSCREEN_LEFT_PX }}
      aria-hidden
      inert
    >
      <ChatViewContext.Provider value={exportView}>
        {messages.map((message, index) => (
          <MessageBubble
            key={message.id}
            message={message}
            isLast={index === messages.length - 1}
            isGenerating={false}
            isLatestAssistant={false}
          />
        ))}
      </ChatViewContext.Provider>
    </div>,
    document.body,
  );
}

function ShareImagePreviewModal({ picture, onClose }: { picture: string; onClose(): void }) {
  const fromBottom = useIsPhone();
  const [isSaving, setSaving] = useState(false);
  const [isDecoded, setDecoded] = useState(false);
  const hint = nativeServices().photos
    ? '保存将把图片写入系统相册（需要相册权限）。'
    : '保存将下载 PNG 图片到本地。';
  async function save(): Promise<void> {
    setSaving(true);
    const isSaved = await savePicture(picture);
    setSaving(false);
    if (isSaved) onClose();
  }
  return (
    <GeneralModal
      visible
      title="分享图片预览"
      width={720}
      maxHeight="90dvh"
      fromBottom={fromBottom}
      confirmText="保存"
      cancelText="取消"
      confirmDisabled={isSaving}
      onConfirm={save}
      onClose={onClose}
      formContent={
        <div className={styles.preview}>
          <p>{hint}</p>
          {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- focusable, so that it can be scrolled by keyboard */}
          <div className={styles.frame} tabIndex={0} role="region" aria-label="分享图片预览">
            <img src={picture} alt="所选对话的图片" hidden={!isDecoded} onLoad={() => setDecoded(true)} />
            {isDecoded ? null : (
              <div className={styles.decoding} role="status">
                <Spinner size={16} />
                正在解析图片尺寸...
              </div>
            )}
          </div>
          {isSaving ? <p role="status">正在保存…</p> : null}
        </div>
      }
    />
  );
}
