import { sizesIn } from '../../prospects/company-sizes';
import { withoutPlaces } from '../../prospects/markets';
import { KIND } from './describe-list';
import commonWords from './list-words.txt?raw';
import { requestIn, understand } from './understand';
import { says } from './wordings';

/** What a search does look for, and words that demand nothing. */
const KNOWN = new RegExp(
  `(?<!有|(?<!不)是)(?:${KIND.source})|亚马逊|卖家|小店|店铺|供应|制造|生产|邮箱|邮件|电话|whatsapp|采购|负责|主管|老板|进口|进货|买货|提单|官网|记录|方式|关键|重复|靠谱|员工|需求|[\\d一二两三四五六七八九十百]+|${commonWords.match(/\S{2,}/g)!.join('|')}`,
  'gi',
);

/** Two characters that are not both as common as "要有". */
const UNUSUAL = new RegExp(`(?![人${commonWords.match(/(?<!\S)\S(?!\S)/g)!.join('')}]{2})\\p{L}{2}`, 'u');

/** What a request demands of buyers that can only be checked once they are found. */
export const uncheckedDemands = (text: string): string[] =>
  withoutPlaces(requestIn(text).replaceAll(understand(text).goods || '○', '○'))
    .replaceAll(/还?有(?:[没木]有|谁|哪(?:几?[家个些])?)/g, '')
    .split(/[，。,、；;：？?！!]|(?<!\d)\s+(?!\d)|(?<=的)/)
    .map((words) => words.replace(/^(?:.{0,4}找个?|客户|对方)/, ''))
    .filter(
      (words) =>
        says('demand', words) &&
        !says('own term', words) &&
        !sizesIn(words).length &&
        !/[吗没不么]$|我|○/.test(words) &&
        UNUSUAL.test(words.replaceAll(KNOWN, ' ')),
    )
    .map((words) => words.replace(/的$/, ''));
