import { findMarkets } from '../../prospects/markets';
import { check } from './background-check';
import { changeMail } from './change-mail';
import { compare } from './compare';
import { analysis, competitors, rhythm, risk } from './company-texts';
import { contacts } from './contacts';
import { customs } from './customs';
import { details } from './details';
import { buyers } from './find-buyers';
import { mail } from './first-mail';
import { handbook, marketReport } from './market-report';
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

/** The first work of the list whose words the text contains. A text that only names a country asks for buyers there. */
export const findWork = (text: string): WorkName | undefined =>
  NAMES.find((name) => WORKS[name].words.test(text)) ??
  (text.length < 10 && findMarkets(text).length ? 'buyers' : undefined);
