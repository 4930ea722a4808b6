import { expect, test } from 'vitest';
import { chooseScript } from './choose';
import { giveAdvice } from './general';

/** Questions that only get free advice. */
const QUESTIONS = [
  '价格能再低一点吗？客户嫌我们报价太高',
  '不锈钢调料架的HS编码是多少？',
  '海关编码查不到怎么办',
  '出口德国要什么认证？',
  '客户要检测报告，去哪里做？',
  '广交会怎么准备？',
  '客户要求O/A 60天，能接受吗？',
  '客户把货款打错账户了',
  '谢谢你，帮了大忙',
  '我刚才打错字了，不好意思',
  'What payment terms should I offer a new customer?',
  '你们上次找的客户全是错的，退钱！',
  '你找的德国进口商都不对',
  '我老婆今天过生日，送什么好？',
  '删除我所有客户',
  '把客户名单导出成表格',
  '客户一直不回邮件怎么办？',
  '邮件发不出去了，提示错误',
  '开发信怎么写？',
  '背调一次多少钱？',
  '怎么找客户？',
  '不要找客户了，先聊聊报价',
  '竞争对手降价抢我的客户怎么办',
  '客户说产品有质量问题，要求赔偿',
  '批量采购能打折吗？',
  '合同很长，哪些条款要注意',
  '我的小鱼干怎么少了？',
  '帮我把密码改了',
  '帮我找一下上次那份报告',
  '德国客户要我们写英文说明书',
  '我想找个货代',
  'asdfgh',
  '找客户贵不贵',
  '搜索客户要多久',
  '获取客户信任最重要的是什么',
  '我找到一家公司客户很大，先别查',
  '海关数据准不准',
  '背调报告包括哪些内容',
  '推荐一个客户管理软件',
  '帮我找一家靠谱的翻译公司',
  '开发一个公司网站要注意哪些事',
  '这批货找哪家公司做商检',
  '帮我写一封辞职信',
];

test.each(QUESTIONS)('"%s" gets free advice', (text) => {
  expect(chooseScript(text)).toBe(giveAdvice);
});

test.each([
  ['帮我找法国的太阳能灯进口商，最好近一年从中国进过货', 'findBuyers'],
  ['帮我获取一批客户，只要有关键联系人邮箱的，暂时不做背调、不写开发信', 'findBuyers'],
  ['加拿大304不锈钢调料架进口商', 'findBuyers'],
  ['请帮我找到 5 家德国的太阳能系统公司', 'findBuyers'],
  ['写一封邮件，拒绝客户的退款要求', 'outreachMail'],
  ['请帮我挖掘这些公司的关键联系人', 'findContacts'],
  ['对 Nordwind Leuchten GmbH 做背景调查，告诉我首单该不该给账期', 'backgroundCheck'],
  ['帮我给德国的灯具采购写一封开发信，要让人当天就想回复', 'outreachMail'],
  ['深入分析一下这家公司的主要竞争对手是谁，以及他们在市场中的定位和份额。', 'listCompetitors'],
  ['写一份墨西哥五金工具市场报告，重点看关税和主要买家', 'writeReport'],
])('"%s" runs %s', (text, name) => {
  expect(chooseScript(text).name).toBe(name);
});
