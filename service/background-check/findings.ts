/** What every background check finds out, apart from the company's imports. */
export const FINDINGS = {
  conclusion: '可以合作，从小单开始（本地演示的示例，不是真实调查）',
  terms: '首单控制在 2 万美元以内，30% 预付，余款发货前付清',
  risk: '没有诉讼记录，但公开的财务资料很少',
  founded: 2009,
  owners: '创始人持股',
  channels: '批发为主，供应当地零售店和小型连锁',
  ownBrand: '没有自有品牌',
  clue: '官网上个季度增加了新品类',
};
