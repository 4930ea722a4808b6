import text from './other-sentences.txt?raw';
import { readSentence, type Sentence } from './sentence';

/** Sentences that any mail may contain, greetings, signatures, and replies with a special form. */
export const OTHER_SENTENCES: readonly Sentence[] = text.trim().split('\n').map(readSentence);

const [wish = '', thanks = '', away = ''] = OTHER_SENTENCES.map(([english]) => english);
/** Open and close a polite mail. */
export const POLITE_SENTENCES: readonly string[] = [wish, thanks];
export const AWAY = away;
