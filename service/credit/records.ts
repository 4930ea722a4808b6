import type { Operation } from './operations';

/** A part of what was spent. */
export interface PointsDetail {
  title: string;
  points: number;
  original_points?: number;
  biz_group: number;
}

/** One entry of the ledger, which holds the points of users and of organisations. Every balance is a sum over it. */
export interface PointsFlow {
  id: number;
  flow_no: string;
  /** Who received or spent them. */
  user_id: string;
  /** The organisation whose member that was then. */
  org_id: number | null;
  /** Whose points they are: the user's own or the organisation's. */
  purse: 'own' | 'organization';
  operation: Operation;
  /** The operation's name, or what says more. */
  title: string;
  remark: string;
  /** The chat that it was spent in. */
  chat_id: number | null;
  /** How many companies, contacts or the like were paid for. */
  item_count: number | null;
  /** Below 0 when they were spent. */
  total_points: number;
  /** Before a discount. */
  original_total_points?: number;
  created_at: string;
  expire_at?: string;
  points_details: PointsDetail[];
}
