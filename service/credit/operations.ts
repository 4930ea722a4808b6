/**
 * The reasons for which points are received and spent, by their displayed name. Lists are filtered by
 * `biz_type`; `biz_group` is 1 for received points, 10 for searching, 20 for background checks, 25 and 26 for
 * outreach.
 */
export const OPERATIONS = {
  新用户赠送: { biz_type: 1, biz_group: 1 },
  会员每月赠送: { biz_type: 2, biz_group: 1 },
  充值: { biz_type: 3, biz_group: 1 },
  会员礼包: { biz_type: 6, biz_group: 1 },
  邀请奖励: { biz_type: 4, biz_group: 1 },
  建立企业档案奖励: { biz_type: 5, biz_group: 1 },
  客户挖掘: { biz_type: 101, biz_group: 10 },
  海关数据: { biz_type: 102, biz_group: 10 },
  获取联系人: { biz_type: 103, biz_group: 10 },
  公司分析: { biz_type: 104, biz_group: 10 },
  批量核对: { biz_type: 105, biz_group: 10 },
  市场报告: { biz_type: 106, biz_group: 10 },
  竞争对手分析: { biz_type: 107, biz_group: 10 },
  交易风险评估: { biz_type: 108, biz_group: 10 },
  采购节奏预测: { biz_type: 109, biz_group: 10 },
  /** The remark starts with this name, followed by the file name. */
  批量导入潜客: { biz_type: 110, biz_group: 10 },
  公司背景调查: { biz_type: 201, biz_group: 20 },
  /** Entries are titled "触达 <company> 消耗". */
  邮件触达: { biz_type: 251, biz_group: 25 },
  社媒触达: { biz_type: 261, biz_group: 26 },
} as const;

export type Operation = keyof typeof OPERATIONS;
