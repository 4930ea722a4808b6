// @ts-check
/** Texts that browsers or parsers are slow with, as a stranger may send them. `html` is the same text in a mail with formatting. */

const escape = (/** @type {string} */ text) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('\n', '<br>');
const plain = (/** @type {string} */ text) => ({ text, html: `<p>${escape(text)}</p>` });

/** @type {Record<string, { text: string, html: string }>} */
export const TEXTS = {
  colons: plain('：'.repeat(20_000)),
  commas: plain('，'.repeat(100_000)),
  brackets: plain('（'.repeat(50_000)),
  'quotes and stops': plain('”。'.repeat(30_000)),
  Chinese: plain('我们是德国的灯具进口商。'.repeat(16_000)),
  'a long word': plain('a'.repeat(200_000)),
  'a long address': plain(`https://acme.example/${'a/'.repeat(50_000)}`),
  'joined emoji': plain('👩‍'.repeat(33_000)),
  'marks on one letter': plain(`a${'\u0301'.repeat(100_000)}`),
  'marks on all letters': plain('a\u0301'.repeat(50_000)),
  'direction marks': plain('\u202e'.repeat(100_000)),
  'unclosed tags': { text: '<b>'.repeat(100_000), html: '<b>'.repeat(100_000) },
  'nested lists': { text: `${'- '.repeat(5000)}a`, html: `${'<ul><li>'.repeat(5000)}a` },
  'nested quotes': { text: `${'> '.repeat(5000)}a`, html: `${'<blockquote>'.repeat(5000)}a` },
  'a long table': {
    text: `| a | b |\n| --- | --- |\n${'| 1 | 2 |\n'.repeat(5000)}`,
    html: `<table>${'<tr><td>1</td><td>2</td></tr>'.repeat(5000)}</table>`,
  },
  lines: plain('a\n'.repeat(50_000)),
  stars: plain('*'.repeat(100_000)),
  underscores: plain('_'.repeat(100_000)),
  'open marks': plain('**a `b [c '.repeat(6000)),
};

/** What every other text is compared with. */
export const SHORT = plain('Hinges A');
