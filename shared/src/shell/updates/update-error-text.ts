export const UNKNOWN_UPDATE_ERROR = '更新失败';

const EXPLANATIONS: readonly (readonly [string[], string])[] = [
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

/** The updater quotes whole responses, which can be the HTML page of a proxy or a hotel network. */
const QUOTES_RESPONSE = /[<\n]/;

/** Explains known errors of the updater to the user; returns other errors as they are. */
export const mapUpdateErrorMessage = (error: string): string =>
  EXPLANATIONS.find(([marks]) => marks.some((mark) => error.includes(mark)))?.[1] ??
  (QUOTES_RESPONSE.test(error) ? UNKNOWN_UPDATE_ERROR : error);
