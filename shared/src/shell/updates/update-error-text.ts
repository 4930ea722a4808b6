export const UNKNOWN_UPDATE_ERROR = '更新失败';

const EXPLAINED: readonly (readonly [string[], string])[] = [
  [
    ['ERR_NETWORK_CHANGED'],
    '网络发生变化，自动更新被中断。请检查网络后再次点击“重试下载”，或前往官网下载安装包。',
  ],
  [
    ['Cannot update while running on a read-only', 'read-only volume', 'Squirrel.Mac'],
    '当前应用正在从只读磁盘运行，无法自动更新。请先将应用拖动到“应用程序”文件夹中安装，再从“应用程序”中重新打开后进行更新，或前往官网下载安装包。',
  ],
  [['not-downloaded'], '新版本还没有下载完成，请稍后再试。'],
];

/** The updater quotes whole answers, and a hotel's network or a proxy answers with a page of its own. */
const QUOTES_AN_ANSWER = /[<\n]/;

/** What the user can do about an error of the updater, where we know it; else the error itself. */
export const mapUpdateErrorMessage = (error: string): string =>
  EXPLAINED.find(([marks]) => marks.some((mark) => error.includes(mark)))?.[1] ??
  (QUOTES_AN_ANSWER.test(error) ? UNKNOWN_UPDATE_ERROR : error);
