import { sortByImports, tableOf } from './company-facts';
import type { Work } from './script';

/** Checks several companies, and offers a follow-up action for them. */
export const compare: Work = {
  label: '核对名单',
  words: /核对|对比/,
  needs: 'company',
  describe: ({ companies }) => ({ subject: `核对 ${companies.length} 家公司`, action: '核对' }),
  script(reply, input) {
    const companies = sortByImports(input.companies);
    reply
      .step('逐一核对', [`共 ${companies.length} 家`, '官网可访问性', '近一年进口记录'])
      .endSteps()
      .say(
        `${companies.length} 家公司已核对完，按进口票数排列：\n\n${tableOf(companies)}\n\n点下面的按钮，可以继续挖掘联系人或写开发信。`,
      )
      .chargePoints([{ title: '批量核对', points: 6 }]);
    return { intent: ['acquisition'], companies, batch: companies };
  },
};
