'use strict';
// Simulates the updater of a packaged application. Tests trigger its events and inspect its calls.
const updater = {
  installOnQuit: false,
  failure: '',
  isDownloaded: false,
  listen(report) {
    updater.report = (event) => {
      updater.isDownloaded = event.type === 'downloaded';
      report(event);
    };
  },
  async check() {
    if (updater.failure) throw new Error(updater.failure);
    // The check after startup can run at any point of a test.
    if (!updater.isDownloaded) updater.report({ type: 'none', version: '1.0.0' });
  },
  async quitAndInstall(options) {
    updater.step?.(`install ${JSON.stringify(options)}`);
    if (updater.failure) throw new Error(updater.failure);
  },
};
module.exports = { updater };
globalThis.simulatedUpdater = updater;
