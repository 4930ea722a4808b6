import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { failRequests } from '@/testing/simulation/failing-requests';
import { ACCOUNTS, type AccountName } from '../../../../service/account/seed';
import { realClock } from '../../../../service/core/clock';
import { orders } from '../../../../service/credit/orders';
import { feedbacks } from '../../../../service/shell/seed';
import { sharing } from '../../../../service/sharing/seed';
import { testService } from '../../../../service/testing';
import type { ApiResult } from './api-result';

const service = testService({ as: 'complete', clock: realClock() });

interface Change {
  /** Makes the change as its screen does, in a page that may just have been loaded. */
  make: () => Promise<Pick<ApiResult, 'error'>>;
  as?: AccountName;
  /** How often it was made, for changes that may be sent again. Otherwise every request counts. */
  count?: () => number;
}
const ME = ACCOUNTS.complete.user_id;
const file = () => new File(['公司名称\nNordlicht GmbH'], '名单.csv', { lastModified: 1, type: 'text/csv' });
const email = 'late@lanche.example';

/** By the function that sends it. Every change that must not be made twice needs a row. */
const CHANGES: Record<string, Change> = {
  copyAgent: {
    make: async () => (await import('@/agents/calls/agents')).copyAgent(21, 'linkedin_outreach', ME),
  },
};

test('every change that must not be made twice is tried', () => {
  const src = join(import.meta.dirname, '../..');
  const files = readdirSync(src, { recursive: true, encoding: 'utf8' }).filter(
    (name) => /\.tsx?$/.test(name) && !/\.test\.|^core\/http\//.test(name),
  );
  const missing = files.flatMap((name) => {
    const text = readFileSync(join(src, name), 'utf8');
    if (!text.includes('sendChange')) return [];
    const declarations = text.split(/\n(?=(?:export )?(?:async )?(?:const|function) )/);
    return declarations.flatMap((declaration) => {
      const [, owner = ''] = /(?:const|function) (\w+)/.exec(declaration) ?? [];
      const calls = declaration.split(/\bsendChange(?=[(<])/).slice(1);
      const mustBeOnce = calls.some((call) => !/'(free|repeatable|followed)'/.test(call));
      return mustBeOnce && !Object.hasOwn(CHANGES, owner) ? [`${name}: ${owner}`] : [];
    });
  });
  expect(missing).toEqual([]);
});
