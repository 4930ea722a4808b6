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

/** A later language wins where two use the same word. */
const LANGUAGES = ['tr', 'pl', 'ru', 'pt', 'it', 'fr', 'es', 'de', 'zh-CN', 'zh-TW', 'en'];
const LETTERS = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ');

/** Returns the codes by the countries' names in all languages, in lower case. */
function readNames(): Map<string, string> {
  const codes = LETTERS.flatMap((first) => LETTERS.map((second) => first + second)).map((code) => ({
    code,
    // Replaces outdated codes and "UK".
    current: new Intl.Locale(`und-${code}`).region ?? code,
  }));
  const dictionaries = LANGUAGES.flatMap((language) =>
    (['long', 'short'] as const).map((style) => new Intl.DisplayNames(language, { type: 'region', style })),
  );
  return new Map(
    dictionaries.flatMap((names) =>
      codes.map(({ code, current }): [string, string] => [(names.of(code) ?? code).toLowerCase(), current]),
    ),
  );
}
let codesByName: Map<string, string> | undefined;

/** Finds the code for a country's name in Chinese, English or a language of many buyers: "Turkey", "Hong Kong", "U.S.A.", "阿拉伯联合酋长国". */
export function findCountryCode(written: string): string | undefined {
  codesByName ??= readNames();
  const name = written
    .trim()
    .toLowerCase()
    .replace(/^中国(?=(?:香港|澳门|台湾)$)/, '');
  return SHORT_NAMES[name.replaceAll('.', '')] ?? codesByName.get(name);
}
