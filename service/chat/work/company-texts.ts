import { textAbout } from './company-facts';
import type { Work } from './script';

/** Work with the same script: a text of `conclusions.md` about one company. */
const about = (label: string, words: RegExp, script: Work['script']): Work => ({
  label,
  words,
  needs: 'company',
  script,
});
export const analysis = about('分析公司', /分析/, textAbout('公司分析', 5, 'company_analysis', 'company'));
export const competitors = about(
  '分析竞争对手',
  /竞争对手/,
  textAbout('竞争对手分析', 5, 'company_analysis'),
);
export const risk = about('评估交易风险', /交易风险/, textAbout('交易风险评估', 8, 'risk', 'records'));
export const rhythm = about(
  '预测采购时间',
  /采购(?:周期|节奏|时间)/,
  textAbout('采购节奏预测', 6, 'customs', 'records'),
);
