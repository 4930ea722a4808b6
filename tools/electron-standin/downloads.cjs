'use strict';
// Downloads. As in Electron, the host can set a path in `will-download`; otherwise the save dialog returns one.
const { EventEmitter } = require('node:events');
const fs = require('node:fs');
const path = require('node:path');
const { profiles } = require('./chromium.cjs');
const { state, createEvent, tell, toHost } = require('./shared.cjs');

class DownloadItem extends EventEmitter {
  savePath = '';
  state = 'progressing';
  constructor({ guid, suggestedFilename, url }) {
    super();
    Object.assign(this, { guid, name: suggestedFilename, url: toHost(url) });
  }
  getFilename() {
    return this.name;
  }
  getURL() {
    return this.url;
  }
  setSavePath(file) {
    this.savePath = file;
  }
  getState() {
    return this.state;
  }
  cancel() {
    return tell('Browser.cancelDownload', { guid: this.guid });
  }
}

const items = new Map();

function onDownload(download) {
  const contents = [...state.windows].map((window) => window.webContents);
  const source = contents.find(({ targetId }) => targetId === download.frameId) ?? contents[0];
  if (!source || items.has(download.guid)) return;
  const item = new DownloadItem(download);
  items.set(download.guid, item);
  const event = createEvent();
  source.session.emit('will-download', event, item, source);
  if (event.defaultPrevented) void item.cancel();
}

async function onDownloadProgress({ guid, state: progress, filePath }) {
  const item = items.get(guid);
  if (!item || progress === 'inProgress') return;
  items.delete(guid);
  item.state = 'cancelled';
  if (progress === 'completed') {
    const { dialog } = require('./desktop.cjs');
    const source = filePath || path.join(profiles(), 'downloading', guid);
    const target = item.savePath || (await dialog.showSaveDialog({ defaultPath: item.name })).filePath;
    try {
      if (target) {
        fs.mkdirSync(path.dirname(target), { recursive: true });
        fs.copyFileSync(source, target);
        item.state = 'completed';
      }
    } catch {
      item.state = 'interrupted';
    }
    fs.rmSync(source, { force: true });
  }
  item.emit('done', createEvent(), item.state);
}

module.exports = { onDownload, onDownloadProgress };
