import { getGlobalStorageManager } from '@/core/storage';
import { CHAT_WINDOW_MIN_WIDTH, rightPanelWidths } from '@/design/values/chat-layout';

const NAME = 'chat_card_sidebar_width';
const PLACE = { namespace: 'chat', type: 'local' } as const;

/** Beside it the chat would be too narrow to read, so the panel lies over the chat. */
export const mustFloat = (areaWidth: number, windowWidth: number): boolean =>
  areaWidth > 0 && areaWidth < CHAT_WINDOW_MIN_WIDTH + rightPanelWidths(windowWidth).min;

export async function readPanelWidth(): Promise<number | null> {
  const width = await getGlobalStorageManager()
    .get<number>(NAME, PLACE)
    .catch(() => null);
  return typeof width === 'number' && width > 0 ? width : null;
}
export const rememberPanelWidth = (width: number): void =>
  void getGlobalStorageManager()
    .set(NAME, width, PLACE)
    .catch(() => {});
