import { createStore } from 'zustand';
import { companyIds } from '../../enrolment/company-ids';

/** Which companies that were found together have joined a pool: offered once, until the client is started anew. */
export const joinedBatches = createStore<ReadonlySet<string>>(() => new Set());

export const buildAcquireBatchKey = (messageId: string | number, found: readonly unknown[]): string =>
  `${messageId}#${companyIds(found)
    .toSorted((a, b) => a - b)
    .join()}`;
export const markAcquireBatchJoined = (key: string): void =>
  joinedBatches.setState((keys) => new Set([...keys, key]), true);
