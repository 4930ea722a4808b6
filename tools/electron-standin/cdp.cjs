'use strict';
// Chromium's DevTools protocol over --remote-debugging-pipe (fd 3 in, fd 4 out; messages end in NUL).
const { spawn } = require('node:child_process');
const { EventEmitter } = require('node:events');

class Cdp extends EventEmitter {
  #id = 0;
  #waiting = new Map();
  #parts = [];
  constructor(bin, args) {
    super();
    this.setMaxListeners(0);
    // stderr is passed on: with --remote-debugging-port=0 it holds the "DevTools listening on" line that test tools wait for.
    this.process = spawn(bin, ['--remote-debugging-pipe', ...args], {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    });
    const [, , err, input, output] = this.process.stdio;
    err.on('data', (d) => {
      for (const l of String(d).split('\n'))
        if (/DevTools listening/.test(l) || (process.env.STANDIN_DEBUG && l)) process.stderr.write(l + '\n');
    });
    input.on('error', () => {});
    output.on('data', (d) => {
      for (let i; (i = d.indexOf(0)) >= 0; d = d.subarray(i + 1)) {
        const m = JSON.parse(Buffer.concat([...this.#parts.splice(0), d.subarray(0, i)]).toString());
        if (!m.id) {
          this.emit(m.method, m.params, m.sessionId);
          continue;
        }
        const w = this.#waiting.get(m.id);
        this.#waiting.delete(m.id);
        m.error ? w.reject(new Error(`${w.method}: ${m.error.message}`)) : w.resolve(m.result);
      }
      if (d.length) this.#parts.push(d);
    });
    this.process.on('exit', () => {
      for (const w of this.#waiting.values()) w.reject(new Error('browser gone'));
      this.#waiting.clear();
      this.emit('exit');
    });
  }
  send(method, params = {}, sessionId) {
    const id = ++this.#id;
    const p = new Promise((resolve, reject) => this.#waiting.set(id, { method, resolve, reject }));
    p.catch(() => {}); // a window may close while a command is under way
    this.process.stdio[3].write(JSON.stringify({ id, method, params, sessionId }) + '\0');
    return p;
  }
}
module.exports = { Cdp };
