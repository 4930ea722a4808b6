import type { Operation } from './operations';

/** One item of a charge. */
export interface PointsDetail {
  title: string;
  points: number;
  original_points?: number;
  biz_group: number;
}

/** One entry of the ledger of users' and organisations' points. All balances are sums over it. */
export interface LedgerEntry {
  id: number;
  flow_no: string;
  /** The user who received or spent the points. */
  user_id: string;
  /** The organisation of which the user was a member at that time. */
  org_id: number | null;
  /** Whether the points belong to the user or to the organisation. */
  purse: 'own' | 'organization';
  operation: Operation;
  /** The operation's name or a more specific text. */
  title: string;
  remark: string;
  /** The chat in which the points were spent. */
  chat_id: number | null;
  /** Number of companies, contacts or the like that were paid for. */
  item_count: number | null;
  /** Negative when spent. */
  total_points: number;
  /** Amount before a discount. */
  original_total_points?: number;
  created_at: string;
  expire_at?: string;
  points_details: PointsDetail[];
}
