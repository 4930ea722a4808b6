'use strict';
// Chromium's DevTools protocol over two pipes (descriptors 3 and 4). Messages end with a zero byte.
const { spawn } = require('node:child_process');
const { EventEmitter } = require('node:events');

class Cdp extends EventEmitter {
  lastId = 0;
  waiting = new Map();
  unfinished = [];

  constructor(command, args) {
    super();
    this.setMaxListeners(0);
    this.process = spawn(command, ['--remote-debugging-pipe', ...args], {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    });
    const [, , errors, input, output] = this.process.stdio;
    // Test tools wait for the line that names the debugging port.
    errors.on('data', (data) => {
      for (const line of String(data).split('\n'))
        if (line.includes('DevTools listening') || (line && process.env.STANDIN_DEBUG))
          process.stderr.write(`${line}\n`);
    });
    input.on('error', () => {});
    output.on('data', (data) => this.read(data));
    this.process.on('exit', () => {
      for (const { reject } of this.waiting.values()) reject(new Error('browser gone'));
      this.waiting.clear();
      this.emit('exit');
    });
  }

  read(data) {
    let rest = data;
    for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
      const text = Buffer.concat([...this.unfinished.splice(0), rest.subarray(0, end)]);
      rest = rest.subarray(end + 1);
      this.receive(JSON.parse(text.toString()));
    }
    if (rest.length) this.unfinished.push(rest);
  }
  receive({ id, method, params, sessionId, error, result }) {
    if (!id) {
      this.emit(method, params, sessionId);
      return;
    }
    const pending = this.waiting.get(id);
    this.waiting.delete(id);
    if (error) pending.reject(new Error(`${pending.method}: ${error.message}`));
    else pending.resolve(result);
  }

  send(method, params = {}, sessionId) {
    this.lastId += 1;
    const id = this.lastId;
    const answer = new Promise((resolve, reject) => {
      this.waiting.set(id, { method, resolve, reject });
    });
    answer.catch(() => {}); // a window may close while a command is pending
    this.process.stdio[3].write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    return answer;
  }
}

module.exports = { Cdp };
