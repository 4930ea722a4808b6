import { withoutPlaces } from '../../prospects/markets';
import type { Entry } from './entries';

/** A company's name: several words that begin with capital letters. */
const COMPANY = /[A-ZÀ-Ý][\p{Script=Latin}&.'-]*(?: [A-Z&][\p{Script=Latin}&.()'-]*)+/u;
const NUMBER =
  /(?:\d[\d,.]*|[一两二三四五六七八九十几]+) ?(?=[多来]?[家个封票条名天台岁月年]|[人件](?![套位沙帐]))/g;

/** Replaces companies by @ and numbers by #, and removes places and punctuation: "给 Nova Ltd 找5家德国的客户" is "给 @ 找#家 的客户". */
export const withoutDetails = (text: string): string =>
  withoutPlaces(text.replaceAll(new RegExp(COMPANY, 'gu'), '@'))
    .replaceAll(NUMBER, '#')
    .replaceAll(/[^\p{L}\p{N}@#○◇、%/\n-]+/gu, ' ');
/** A sentence with ◇ for places: "欧盟海关数据能查吗" asks for less than "海关数据能查吗". */
const withPlaces = (text: string): string => withoutDetails(withoutPlaces(text, ' ◇ ')).toLowerCase();

/** Additive smoothing: occurrences added to each n-gram, and the rough number of n-grams in the language. */
const UNSEEN = 0.1;
const NGRAMS = 30_000;
/** The number of an entry's sentences that count, the most similar first. */
const NEIGHBOURS = 15;

/** The rarity of an n-gram that a tenth of the sentences contain. More frequent ones hardly tell sentences apart. */
const COMMON = Math.log(10);

/** Where the examples contain a string, usually an n-gram. */
interface Occurrences {
  /** Indices of the sentences. */
  lines: number[];
  /** Inverse document frequency. */
  rarity: number;
  /** How much more often it occurs in the sentences of each entry than in all, as a weighted logarithm. */
  votes: Float64Array;
}

/** The unigrams and bigrams of a text, whose tokens are Latin words and single characters. */
function ngramsOf(text: string): string[] {
  const tokens = ` ${text.trim().toLowerCase()} `.match(/[a-z]+|./gu) ?? [];
  const ngrams = tokens.flatMap((token, at) => [token, token + (tokens[at + 1] ?? '')]);
  return [...new Set(ngrams)].filter((ngram) => ngram.trim());
}

const logShare = (count: number, length: number) => Math.log((count + UNSEEN) / (length + UNSEEN * NGRAMS));

/** Finds strings in a long text by their rarest character. */
class CharacterIndex {
  /** The positions of all characters, ordered by character code. */
  readonly #positions: Uint32Array;
  /** Where the positions of each character begin. */
  readonly #starts = new Uint32Array(0x1_00_01);

  constructor(readonly text: string) {
    for (let at = 0; at < text.length; at += 1) this.#starts[text.charCodeAt(at) + 1]! += 1;
    for (let code = 1; code < this.#starts.length; code += 1) this.#starts[code]! += this.#starts[code - 1]!;
    this.#positions = new Uint32Array(text.length);
    const next = this.#starts.slice();
    for (let at = 0; at < text.length; at += 1) this.#positions[next[text.charCodeAt(at)]!++] = at;
  }

  #positionsOf(character: string): Uint32Array {
    const code = character.charCodeAt(0);
    return this.#positions.subarray(this.#starts[code], this.#starts[code + 1]);
  }

  /** Calls `found` with each position of a string. */
  find(words: string, found: (position: number) => void): void {
    let offset = 0;
    let positions = this.#positionsOf(words);
    for (let at = 1; at < words.length; at += 1) {
      const others = this.#positionsOf(words[at]!);
      if (others.length < positions.length) [offset, positions] = [at, others];
    }
    for (const position of positions)
      if (words.length === 1 || this.text.startsWith(words, position - offset)) found(position - offset);
  }
}

/** Rates which entries a text resembles, by their example sentences. */
export class Examples<Group extends Pick<Entry, 'name' | 'questions'> = Entry> {
  /** The sentences of all entries. */
  readonly #lines: string[];
  readonly #index: CharacterIndex;
  /** The line at each position of the index. */
  readonly #lineAt: Uint32Array;
  /** The entry of each line. */
  readonly #entryOf: Uint16Array;
  /** The length of each entry's sentences. */
  readonly #lengths: number[];
  /** Long lines have more n-grams in common with any text. */
  readonly #scales: Float64Array;
  readonly #found = new Map<string, Occurrences>();
  /** The entries by their sentences. A heading counts more than the same sentence of another entry. */
  readonly #known: ReadonlyMap<string, Group>;

  constructor(readonly entries: readonly Group[]) {
    this.#entryOf = Uint16Array.from(entries.flatMap(({ questions }, entry) => questions.map(() => entry)));
    const lines = withPlaces(entries.flatMap(({ questions }) => questions).join('\n')).split('\n');
    this.#known = new Map([
      ...lines.map((line, at) => [line.trim(), entries[this.#entryOf[at]!]!] as const).toReversed(),
      ...entries.map((entry) => [withPlaces(entry.name).trim(), entry] as const),
    ]);
    this.#lines = lines.map((line) => ` ${line.replaceAll(/[ ◇]+/g, ' ').trim()} `);
    this.#scales = Float64Array.from(this.#lines, ({ length }) => length ** 0.7);
    this.#index = new CharacterIndex(this.#lines.join('\n'));
    this.#lineAt = new Uint32Array(this.#index.text.length);
    this.#lengths = entries.map(() => 0);
    let start = 0;
    for (const [line, { length }] of this.#lines.entries()) {
      this.#lineAt.fill(line, start, start + length + 1);
      start += length + 1;
      this.#lengths[this.#entryOf[line]!]! += length;
    }
  }

  /** The entry that has exactly this sentence, apart from its details. */
  entryWith = (sentence: string): Group | undefined => this.#known.get(withPlaces(sentence).trim());

  #find(words: string): Occurrences {
    const known = this.#found.get(words);
    if (known) return known;
    const lines: number[] = [];
    const votes = new Float64Array(this.entries.length);
    this.#index.find(words, (position) => {
      const line = this.#lineAt[position]!;
      if (line === lines.at(-1)) return;
      lines.push(line);
      votes[this.#entryOf[line]!]! += 1;
    });
    const usual = logShare(lines.length, this.#index.text.length);
    const rarity = Math.log((this.#lines.length + 1) / Math.max(lines.length, 1));
    for (const [entry, length] of this.#lengths.entries())
      votes[entry] = lines.length ? rarity * (logShare(votes[entry]!, length) - usual) : 0;
    const found = { lines, rarity, votes };
    this.#found.set(words, found);
    return found;
  }

  /** How well a text without its details fits each entry: all its sentences together (naive Bayes), and the nearest ones. */
  rate(text: string): Float64Array {
    const scores = new Float64Array(this.entries.length);
    const similar = new Float64Array(this.#lines.length);
    let weight = 0;
    for (const ngram of ngramsOf(text)) {
      const { rarity, lines, votes } = this.#find(ngram);
      weight += rarity ** 2;
      for (let entry = 0; entry < scores.length; entry += 1) scores[entry]! += votes[entry]!;
      if (rarity < COMMON) continue;
      for (const line of lines) similar[line]! += rarity ** 2;
    }
    // For each entry, the ratings of its nearest sentences in descending order.
    const best = new Float64Array(this.entries.length * NEIGHBOURS);
    for (let line = 0; line < similar.length; line += 1) {
      const rating = similar[line]! / this.#scales[line]!;
      const start = this.#entryOf[line]! * NEIGHBOURS;
      let place = start + NEIGHBOURS - 1;
      if (rating <= best[place]!) continue;
      for (; place > start && best[place - 1]! < rating; place -= 1) best[place] = best[place - 1]!;
      best[place] = rating;
    }
    return scores.map((score, at) => {
      const nearest = best.subarray(at * NEIGHBOURS, (at + 1) * NEIGHBOURS);
      const sum = nearest.reduce((total, value, place) => total + value / Math.sqrt(1 + place), score);
      return sum / Math.sqrt(weight || 1);
    });
  }
}
