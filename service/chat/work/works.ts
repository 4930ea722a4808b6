import { findMarkets, replaceCountries } from '../../prospects/markets';
import { check } from './background-check';
import { businessCards, polish } from './by-hand';
import { changeMail } from './change-mail';
import { changeMarket } from './change-market';
import { compare } from './compare';
import { analysis, competitors, rhythm, risk } from './company-texts';
import { contacts } from './contacts';
import { customs } from './customs';
import { details } from './details';
import { buyers } from './find-buyers';
import { mail } from './first-mail';
import { handbook } from './handbook';
import { marketReport } from './market-report';
import { questionnaire } from './questions';
import { failure, guide, withdrawal } from './rare-answers';
import { reply } from './reply';
import type { Work } from './script';

/** Everything that the assistant can do. Add work here, with a file of its own. */
export const WORKS = {
  failure,
  withdrawal,
  handbook,
  guide,
  changeMarket,
  polish,
  businessCards,
  buyers,
  check,
  risk,
  rhythm,
  competitors,
  customs,
  marketReport,
  mail,
  reply,
  contacts,
  compare,
  analysis,
  questionnaire,
  details,
  changeMail,
} satisfies Record<string, Work>;
export type WorkName = keyof typeof WORKS;
export const workOf = (name: WorkName): Work => WORKS[name];
export const isWork = (value: unknown): value is WorkName => Object.hasOwn(WORKS, String(value));
const NAMES = Object.keys(WORKS) as WorkName[];

/** Capitalised words, with short ones and abbreviations between them: "Lumex Sp. z o.o.". */
const COMPANY_NAME = /^\p{Lu}\S*(?: (?:\p{Lu}\S*|\S{1,2}|\S+\.))+$/u;

/** The first work of the list whose words the text contains. Only a country asks for buyers there, only a company for its analysis. */
export function findWork(text: string): WorkName | undefined {
  const name = NAMES.find((one) => WORKS[one].words.test(text));
  if (name) return name;
  if (findMarkets(text).length && replaceCountries(text, '').length < 4) return 'buyers';
  return COMPANY_NAME.test(text) ? 'analysis' : undefined;
}
