'use strict';
// Simulates the updater of a packaged application. Tests trigger its events and inspect its calls.
const updater = {
  installOnQuit: false,
  failure: '',
  listen(report) {
    updater.report = report;
  },
  async check() {
    if (updater.failure) throw new Error(updater.failure);
    updater.report({ type: 'none', version: '1.0.0' });
  },
  async quitAndInstall(options) {
    updater.step?.(`install ${JSON.stringify(options)}`);
    if (updater.failure) throw new Error(updater.failure);
  },
};
module.exports = { updater };
globalThis.simulatedUpdater = updater;
