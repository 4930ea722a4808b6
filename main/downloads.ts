import { app, type Session } from 'electron';
import { tellFailure } from './tell-failure';
import { broadcastToRenderers } from './windows';

function watch(session: Session): void {
  session.on('will-download', (_event, item, source) => {
    let isTold = false;
    // One that could go on later is only "updated": nobody here would continue it.
    const look = (_change: unknown, state: string) => {
      if (state === 'progressing' || isTold) return;
      isTold = true;
      const isSaved = state === 'cancelled' ? null : state === 'completed';
      broadcastToRenderers('app-download-ended', { address: item.getURL(), isSaved });
      if (state !== 'interrupted') return;
      tellFailure(
        `“${item.getFilename()}”没有保存`,
        '请检查磁盘空间、文件夹权限，以及同名文件是否正被其他程序打开，然后重试。',
        source,
      );
    };
    item.on('updated', look);
    item.on('done', look);
  });
}

/** A page has handed its file over; what came of it is known here alone. */
export const watchDownloads = (): void => void app.on('session-created', watch);
