/** Prompts of the buttons beside companies. */
export const WRITE_MAILS = '请帮我针对以上公司定制对应的开发信';
export const FIND_CONTACTS = '请帮我挖掘该公司的关键联系人';
