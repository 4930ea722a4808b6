/** Prompts of the buttons beside companies. */
export const WRITE_MAILS = '请帮我针对以上公司定制对应的开发信';
export const FIND_CONTACTS = '请帮我挖掘该公司的关键联系人';
export const FIND_ALL_CONTACTS = '请帮我挖掘这些公司的关键联系人';
export const CHECK_COMPANIES = '请帮我对以上公司进行一次全面的背景调查';
export const FIND_SIMILAR = '请帮我寻找与以上公司类似的潜在客户';
export const FIND_MORE = '帮我获取更多客户';
export const FIND_NEXT_BATCH = '按当前配置再找一批客户';
