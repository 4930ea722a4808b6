import { PendingPart } from '@/agents/pending/PendingPart';
import { poolCompanyName } from '../model/pool-status';
import type { PoolCardProps } from './props';

/** A company of a pool, whatever its state: the only card that the board knows. */
export const PoolCard = ({ member }: PoolCardProps) => <PendingPart title={poolCompanyName(member)} />;
