import { app, type Session } from 'electron';
import { showErrorDialog } from './error-dialog';
import { broadcastToRenderers } from './windows';

function watchSession(session: Session): void {
  session.on('will-download', (_event, item, source) => {
    let isReported = false;
    // A download that could be resumed only reports "updated". Nothing here would resume it, so it counts as
    // ended.
    const reportEnd = (_change: unknown, state: string) => {
      if (state === 'progressing' || isReported) return;
      isReported = true;
      const isSaved = state === 'cancelled' ? null : state === 'completed';
      broadcastToRenderers('app-download-ended', { address: item.getURL(), isSaved });
      if (state !== 'interrupted') return;
      showErrorDialog(
        `“${item.getFilename()}”没有保存`,
        '请检查磁盘空间、文件夹权限，以及同名文件是否正被其他程序打开，然后重试。',
        source,
      );
    };
    item.on('updated', reportEnd);
    item.on('done', reportEnd);
  });
}

/**
 * Reports the result of every download to the client and shows an error when one fails. The page itself
 * cannot see the result.
 */
export const watchDownloads = (): void => void app.on('session-created', watchSession);
