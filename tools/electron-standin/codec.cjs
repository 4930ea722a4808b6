'use strict';
// Encodes structured values, as sent through Electron's channels, as JSON. Runs in Node and, as source text, in pages.

function toBase64(view) {
  const bytes = new Uint8Array(view.buffer ?? view, view.byteOffset ?? 0, view.byteLength);
  return btoa(Array.from(bytes, (code) => String.fromCharCode(code)).join(''));
}
function fromBase64(text) {
  return Uint8Array.from(atob(text), (char) => char.charCodeAt(0));
}

/** `hold` converts a function into an id (only between the worlds of a page); if omitted, functions are rejected. */
function pack(value, hold) {
  const inner = (item) => pack(item, hold);
  if (value === undefined) return { $: 'undefined' };
  if (typeof value === 'bigint') return { $: 'bigint', v: String(value) };
  if (typeof value === 'number' && !Number.isFinite(value)) return { $: 'number', v: String(value) };
  if (typeof value === 'function' && hold) return { $: 'function', v: hold(value) };
  if (value === null || ['string', 'number', 'boolean'].includes(typeof value)) return value;
  if (value instanceof Error) return { $: 'error', v: [value.name, value.message, value.stack] };
  if (Array.isArray(value)) return value.map(inner);
  if (ArrayBuffer.isView(value)) return { $: 'view', v: toBase64(value) };
  const kind = Object.prototype.toString.call(value).slice(8, -1);
  if (kind === 'Date') return { $: 'date', v: value.getTime() };
  if (kind === 'Map') return { $: 'map', v: Array.from(value, (entry) => entry.map(inner)) };
  if (kind === 'Set') return { $: 'set', v: Array.from(value, inner) };
  if (kind === 'ArrayBuffer') return { $: 'buffer', v: toBase64(value) };
  if (kind !== 'Object') throw new Error('An object could not be cloned.');
  const fields = Object.fromEntries(Object.entries(value).map(([name, item]) => [name, inner(item)]));
  return '$' in fields ? { $: 'object', v: fields } : fields;
}

/** `call` converts the id of a function back into a function. */
function unpack(value, call) {
  const inner = (item) => unpack(item, call);
  const fields = (record) =>
    Object.fromEntries(Object.entries(record).map(([name, item]) => [name, inner(item)]));
  if (value === null || typeof value !== 'object') return value;
  if (Array.isArray(value)) return value.map(inner);
  const { $: kind, v: held } = value;
  if (kind === undefined) return fields(value);
  const makers = {
    undefined: () => undefined,
    bigint: () => BigInt(held),
    number: () => Number(held),
    function: () => call(held),
    error: () => Object.assign(new Error(held[1]), { name: held[0], stack: held[2] }),
    date: () => new Date(held),
    map: () => new Map(held.map((entry) => entry.map(inner))),
    set: () => new Set(held.map(inner)),
    buffer: () => fromBase64(held).buffer,
    view: () => fromBase64(held),
    object: () => fields(held),
  };
  return makers[kind]();
}

function encode(value, hold) {
  return JSON.stringify(pack(value, hold));
}
function decode(text, call) {
  return unpack(JSON.parse(text), call);
}

/** The source of these functions, for running them in a page. */
const codecSource = [toBase64, fromBase64, pack, unpack, encode, decode].join('\n');

module.exports = { encode, decode, codecSource };
