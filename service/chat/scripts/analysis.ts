import { findingsAbout } from '../../background-check/findings';
import { countryName } from '../../prospects/markets';
import { strengthsText } from '../../trade/sentences';
import { sortByImports, chooseCompanies, findTopic, importsLastYear, verdictOn } from './company';
import type { AnswerScript } from './script';

export const analyseCompany: AnswerScript = (reply, input) => {
  const { company, market, product } = findTopic(input);
  const person = company.key_contact[0];
  const { channels, ownBrand } = findingsAbout(company);
  reply
    .step('读取公司资料', [`正在访问 ${company.domain}`, '整理产品线与门店信息'])
    .company(company)
    .step('判断匹配度', ['对照你的主推产品'])
    .endSteps()
    .say(`**${company.display_name}** ${verdictOn(company)}

| 维度 | 依据 |
| --- | --- |
| 品类 | 在售${product.name} |
| 采购能力 | 近一年 ${importsLastYear(company)} 票进口，${company.employees ? `${company.employees} 名员工` : '员工数未公开'} |
| 渠道 | ${channels}，${ownBrand} |

公司位于${countryName(company.country_code) || market.name} ${company.location.split(',')[0]}。${person ? `采购由 ${person.name}（${person.title}）负责。` : '目前没有公开的采购联系人，可以先从公司邮箱联系。'}

**切入点**：${strengthsText(input.trade)}。第一封邮件只讲这一点，再问对方要不要看样品。`)
    .chargePoints([{ title: '公司分析', points: 5 }]);
  return { intent: ['company_analysis'], kb_used: true };
};

/** Compares several companies and offers a follow-up action for them. */
export const compareCompanies: AnswerScript = (reply, input) => {
  const companies = sortByImports(chooseCompanies(input));
  const rows = companies.map(
    (company) =>
      `| ${company.display_name} | ${importsLastYear(company)} 票 | ${{ p1: '优先', p2: '跟进', p3: '观察' }[company.priority ?? 'p2']} |`,
  );
  reply
    .step('读取公司名单', [`共 ${companies.length} 家`])
    .step('逐一核对', ['官网可访问性', '近一年进口记录'])
    .endSteps()
    .say(`${companies.length} 家公司已核对完，按跟进顺序排好了：

| 公司 | 近一年进口 | 建议 |
| --- | ---: | --- |
${rows.join('\n')}

前两档可以一起做下一步。点下面的按钮，我会继续挖掘联系人或生成背景调查。`)
    .chargePoints([{ title: '批量核对', points: 6 }]);
  return {
    intent: ['acquisition'],
    companies,
    batch: companies.map(({ id, display_name }) => ({ id, display_name })),
  };
};
