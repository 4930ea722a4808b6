// Structured values as JSON text: what Electron's IPC (structured clone) carries. Used in Node and in the page.
// `fn` turns a function into something JSON can hold (context bridge only); without it functions are refused, as Electron refuses them.
function makeCodec() {
  const bytes = (b) =>
    btoa(
      Array.from(new Uint8Array(b.buffer ?? b, b.byteOffset ?? 0, b.byteLength), (c) =>
        String.fromCharCode(c),
      ).join(''),
    );
  const unbytes = (s) => Uint8Array.from(atob(s), (c) => c.charCodeAt(0));
  const pack = (v, fn) => {
    if (v === undefined) return { $: 'u' };
    if (typeof v === 'function' && fn) return { $: 'f', v: fn(v) };
    if (typeof v === 'bigint') return { $: 'n', v: String(v) };
    if (typeof v === 'function' || typeof v === 'symbol') throw new Error('An object could not be cloned.');
    if (typeof v === 'number' && !Number.isFinite(v)) return { $: 'x', v: String(v) };
    if (v === null || typeof v !== 'object') return v;
    const tag = Object.prototype.toString.call(v).slice(8, -1);
    if (tag === 'Date') return { $: 'd', v: +v };
    if (tag === 'Error' || v instanceof Error) return { $: 'e', v: [v.name, v.message, v.stack] };
    if (tag === 'Map') return { $: 'm', v: [...v].map((e) => e.map((x) => pack(x, fn))) };
    if (tag === 'Set') return { $: 's', v: [...v].map((x) => pack(x, fn)) };
    if (tag === 'ArrayBuffer') return { $: 'b', v: bytes(v) };
    if (ArrayBuffer.isView(v)) return { $: 'a', v: bytes(v) };
    if (Array.isArray(v)) return v.map((x) => pack(x, fn));
    if (tag !== 'Object') throw new Error('An object could not be cloned.');
    const o = {};
    for (const k of Object.keys(v)) o[k] = pack(v[k], fn);
    return '$' in o ? { $: 'o', v: o } : o;
  };
  const unpack = (v, fn) => {
    if (v === null || typeof v !== 'object') return v;
    if (Array.isArray(v)) return v.map((x) => unpack(x, fn));
    const obj = (o) => Object.fromEntries(Object.entries(o).map(([k, x]) => [k, unpack(x, fn)]));
    switch (v.$) {
      case undefined:
        return obj(v);
      case 'o':
        return obj(v.v);
      case 'u':
        return undefined;
      case 'f':
        return fn(v.v);
      case 'n':
        return BigInt(v.v);
      case 'x':
        return Number(v.v);
      case 'd':
        return new Date(v.v);
      case 'e':
        return Object.assign(new Error(v.v[1]), { name: v.v[0], stack: v.v[2] });
      case 'm':
        return new Map(v.v.map((e) => e.map((x) => unpack(x, fn))));
      case 's':
        return new Set(v.v.map((x) => unpack(x, fn)));
      case 'b':
        return unbytes(v.v).buffer;
      case 'a':
        return unbytes(v.v);
    }
  };
  return { encode: (v, fn) => JSON.stringify(pack(v, fn)), decode: (s, fn) => unpack(JSON.parse(s), fn) };
}
if (typeof module === 'object') module.exports = makeCodec();
