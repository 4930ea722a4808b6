import { findBuyers } from './find-buyers';
import { general } from './general';
import type { Script } from './script';

interface Choice {
  words: RegExp;
  script: Script;
  /** Points that the user must have before it begins. */
  points?: number;
}

/** Words in the user's message choose the answer; the first match wins. */
const CHOICES: Choice[] = [
  { words: /找.*(客户|买家|商|渠道)|客户|买家|buyers?|德国/i, script: findBuyers, points: 10 },
];

export const chooseScript = (text: string): Choice =>
  CHOICES.find(({ words }) => words.test(text)) ?? { words: /./, script: general };
