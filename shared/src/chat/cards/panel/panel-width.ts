import { getGlobalStorageManager } from '@/core/storage';
import { CHAT_WINDOW_MIN_WIDTH, rightPanelWidths } from '@/design/values/chat-layout';

const NAME = 'chat_card_sidebar_width';
const STORAGE_OPTIONS = { namespace: 'chat', type: 'local' } as const;

/** True if the chat would become too narrow; the panel then covers it. */
export const mustFloat = (areaWidth: number, windowWidth: number): boolean =>
  areaWidth > 0 && areaWidth < CHAT_WINDOW_MIN_WIDTH + rightPanelWidths(windowWidth).min;

export async function readPanelWidth(): Promise<number | null> {
  const width = await getGlobalStorageManager()
    .get<number>(NAME, STORAGE_OPTIONS)
    .catch(() => null);
  return typeof width === 'number' && width > 0 ? width : null;
}
export const savePanelWidth = (width: number): void =>
  void getGlobalStorageManager()
    .set(NAME, width, STORAGE_OPTIONS)
    .catch(() => {});
