/** A later language wins where two use the same word. */
const LANGUAGES = ['tr', 'pl', 'ru', 'pt', 'it', 'fr', 'es', 'de', 'zh-CN', 'zh-TW', 'en'].flatMap(
  (language) =>
    (['long', 'short'] as const).map((style) => new Intl.DisplayNames(language, { type: 'region', style })),
);
const LETTERS = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ');
const CODES = LETTERS.flatMap((first) => LETTERS.map((second) => first + second));
let codes: Map<string, string> | undefined;
/** Replaces outdated country codes and "UK". */
const currentCode = (code: string) => new Intl.Locale(`und-${code}`).region ?? code;
/** Common short or former names of countries. */
const SHORT_NAMES: Readonly<Record<string, string>> = {
  usa: 'US',
  uk: 'GB',
  england: 'GB',
  uae: 'AE',
  阿联酋: 'AE',
  沙特: 'SA',
  korea: 'KR',
  holland: 'NL',
  turkey: 'TR',
  'czech republic': 'CZ',
  brasil: 'BR',
};
function readNames(): Map<string, string> {
  const all = CODES.map((code) => [code, currentCode(code)] as const);
  return new Map(
    LANGUAGES.flatMap((names) =>
      all.map(([code, current]): [string, string] => [(names.of(code) ?? code).toLowerCase(), current]),
    ),
  );
}

/** Finds the code for a country's name in Chinese, English or a language of many buyers: "Turkey", "Hong Kong", "U.S.A.", "阿拉伯联合酋长国". */
export function findCountryCode(written: string): string | undefined {
  codes ??= readNames();
  const name = written
    .trim()
    .toLowerCase()
    .replace(/^中国(?=(?:香港|澳门|台湾)$)/, '');
  return SHORT_NAMES[name.replaceAll('.', '')] ?? codes.get(name);
}
