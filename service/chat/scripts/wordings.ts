import { wordingsIn } from '../../edit-requests/patterns';
import wordings from './wordings.txt?raw';

/** The wordings of one name as a pattern. */
export const wordingOf = wordingsIn(wordings);
/** Whether a text has a wording of this name. */
export const says = (name: string, text: string): boolean => wordingOf(name).test(text);
