import { documentsOf, pagesOf, type Company } from '../seeded/profile';
import type { KbChange } from '../write-changes';

const NOTE = '> 本地演示不会读取网站，也不会分析资料。下面是示例工厂的内容。\n\n';
/** Says below a page's title that its content is an example. */
const asExample = ({ content, ...page }: KbChange): KbChange => ({
  ...page,
  content: typeof content === 'string' ? content.replace(/^# .+\n\n/, (title) => title + NOTE) : content,
});

/** The pages of a web site, and the business documents: those of the sample company, under the user's name. */
export const sitePagesFor = (company: Company): KbChange[] => pagesOf(company).map(asExample);
export const documentsFor = (company: Company): KbChange[] => documentsOf(company).map(asExample);
