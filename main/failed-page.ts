import type { WebContents } from 'electron';
import { isWebAddress } from './external-address';

const page = `<!doctype html><meta charset="utf-8"><title>网页没有打开</title>
<body style="display:grid;place-content:center;height:100vh;margin:0;padding:0 24px;box-sizing:border-box;background:#fff;
color:#475467;font:14px/1.7 system-ui,sans-serif;text-align:center"><h1 style="margin:0;font-size:16px">网页没有打开</h1>
<p style="margin:8px 0 0">请检查网络，关闭后重新打开。<br>这个网站也可能暂时无法访问。</p>`;

/** Shows an error page when an external page cannot be loaded. Electron would leave the window blank. */
export function showLoadErrors(contents: WebContents): void {
  contents.on('did-fail-load', (_event, _code, description, address, isMainFrame) => {
    // A page that was interrupted after it had started has no description; its content stays visible.
    if (!isMainFrame || !description || !isWebAddress(address)) return;
    contents.loadURL(`data:text/html;charset=utf-8,${encodeURIComponent(page)}`).catch(() => undefined);
  });
}
