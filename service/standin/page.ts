export const STANDIN_PAGE = /* html */ `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>本地服务</title>
<style>
body{margin:0 auto;max-width:1080px;padding:32px 24px;font:14px/1.6 system-ui,"Noto Sans CJK SC",sans-serif;color:#1d2129;background:#f7f8fa}
h1{font-size:22px;margin:0 0 20px}h2{font-size:15px;margin:0 0 12px}
main{display:grid;grid-template-columns:minmax(0,1fr) 340px;gap:16px;align-items:start}
section{background:#fff;border:1px solid #e8eaee;border-radius:12px;padding:20px;margin-bottom:16px}
button{font:inherit;padding:5px 12px;margin:0 4px 8px 0;border:1px solid #dcdfe6;border-radius:8px;background:#fff;cursor:pointer}
button:hover{border-color:#128a80;color:#128a80}
input{font:inherit;padding:5px 10px;border:1px solid #dcdfe6;border-radius:8px;width:100%;box-sizing:border-box;margin-bottom:12px}
table{border-collapse:collapse;width:100%;font-size:13px}td{padding:4px 8px 4px 0;border-top:1px solid #f0f1f4;overflow-wrap:anywhere}
.bad{color:#c9372c}.quiet{color:#7a8290}a{color:#128a80}
@media(max-width:800px){main{grid-template-columns:1fr}}
</style>
<h1>澜策本地服务 <a href="./" style="font-size:14px;font-weight:400">打开客户端网页</a></h1>
<main>
<section><h2>最近的请求</h2><table id="requests"></table></section>
<div>
<section><h2>时间</h2><div id="now" class="quiet"></div><p id="clock"></p></section>
<section><h2>故障</h2><input id="path" value="/*" aria-label="路径" title="例如 /chats/:id 或 /kb/*"><div id="kinds"></div><div id="faults"></div></section>
<section><h2>账号</h2><div class="quiet">任意六位验证码可登录，000000 除外</div><table id="accounts"></table></section>
<section><h2>数据</h2><button data-do="sign-out">使所有登录失效</button><button data-do="reset">恢复初始数据</button></section>
</div>
</main>
<script>
const base = location.pathname.replace(/\\/$/, '');
const ask = (path, method = 'GET', body) => fetch(base + path, {
  method, headers: body ? { 'content-type': 'application/json' } : {}, body: body && JSON.stringify(body),
}).then((answer) => answer.json());
const el = (id) => document.getElementById(id);
const rows = (table, list) => table.replaceChildren(...list.map((cells) => {
  const row = document.createElement('tr');
  for (const [text, kind] of cells) {
    const cell = row.insertCell();
    cell.textContent = text;
    cell.className = kind || '';
  }
  return row;
}));
const button = (label, act) => {
  const made = document.createElement('button');
  made.textContent = label;
  made.onclick = () => act().then(show);
  return made;
};
const KINDS = {
  '离线': { offline: true }, '慢 3 秒': { slow: 3000 }, '500': { status: 500 }, '不是 JSON': { notJson: true },
  '下一次 401': { status: 401, times: 1 }, '会话只读': { status: 403, code: 20003, error: '会话只读' },
  '小鱼干不足': { status: 402, code: 40001, error: '小鱼干不足' }, '3 帧后中断': { cutAfter: 3 },
};
el('kinds').append(...Object.entries(KINDS).map(([label, fault]) =>
  button(label, () => ask('/faults', 'POST', { path: el('path').value, ...fault }))));
el('clock').append(...[['1 分钟', 60e3], ['1 小时', 36e5], ['1 天', 864e5]].map(([label, advance]) =>
  button('快进 ' + label, () => ask('/clock', 'POST', { advance }))));
for (const made of document.querySelectorAll('[data-do]')) made.onclick = () => ask('/' + made.dataset.do, 'POST').then(show);
async function show() {
  const state = await ask('/state');
  el('now').textContent = new Date(state.now).toLocaleString('zh-CN');
  rows(el('requests'), state.requests.map((one) => [
    [new Date(one.at).toLocaleTimeString('zh-CN'), 'quiet'], [one.method], [one.path],
    [one.status || '…', one.status >= 400 ? 'bad' : ''],
  ]));
  rows(el('accounts'), Object.entries(state.accounts).map(([name, one]) => [[name], [one.address]]));
  el('faults').replaceChildren(...state.faults.map((fault) => {
    const line = document.createElement('div');
    line.className = 'bad';
    line.textContent = JSON.stringify(fault);
    return line;
  }), ...(state.faults.length ? [button('全部恢复正常', () => ask('/faults', 'DELETE'))] : []));
}
show();
setInterval(show, 2000);
</script></html>`;
