import { patternOf } from '../../edit-requests/patterns';
import { countOf, toNumber } from '../../edit-requests/read-request';

export const MAILS = patternOf('mails');
const NUMBERS = /(?<=第[^封段句天个]*)(?:\d+|[一二三四五六七八九])(?=[^封段句天个]*封)/g;
export const OTHERS = patternOf('others');
export const CANCELLED = patternOf('cancelled');

/** The numbers of the mails that a request names, out of `all`; undefined if it names none. */
export const numbersNamedIn = (request: string, all: readonly number[]): number[] | undefined =>
  request.match(NUMBERS)?.map(toNumber) ??
  (/最后一?封|少发/.test(request)
    ? [Math.max(...all)]
    : /前.封/.test(request)
      ? all.filter((one) => one <= countOf(request, '封')!)
      : undefined);
