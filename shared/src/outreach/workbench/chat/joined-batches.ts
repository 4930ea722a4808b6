import { createStore } from 'zustand';
import { companyIds } from '../../enrolment/company-ids';

/** How many of the companies that were found together have joined a pool: offered once, until the client is started anew. */
export const joinedBatches = createStore<ReadonlyMap<string, number>>(() => new Map());

export const buildAcquireBatchKey = (messageId: string | number, found: readonly unknown[]): string =>
  `${messageId}#${companyIds(found)
    .toSorted((a, b) => a - b)
    .join()}`;
export const markAcquireBatchJoined = (key: string, count: number): void =>
  joinedBatches.setState((known) => new Map([...known, [key, count]]), true);
