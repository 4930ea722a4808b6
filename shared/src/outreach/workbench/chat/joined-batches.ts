import { createStore } from 'zustand';
import { toValidIds } from '../../enrolment/valid-ids';

/** Number of companies added to a pool, by search result. Each result is offered once until the client restarts. */
export const joinedBatches = createStore<ReadonlyMap<string, number>>(() => new Map());

export const buildAcquireBatchKey = (messageId: string | number, found: readonly unknown[]): string =>
  `${messageId}#${toValidIds(found)
    .toSorted((a, b) => a - b)
    .join()}`;
export const markAcquireBatchJoined = (key: string, count: number): void =>
  joinedBatches.setState((counts) => new Map([...counts, [key, count]]), true);
