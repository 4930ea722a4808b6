/** The question of the demonstration for new users. */
export const DEMO_QUESTION =
  '帮我挖掘潜在客户，行业和地区信息如下： 北美或欧洲地区的无线耳机进口商，需要有中国进口记录';
