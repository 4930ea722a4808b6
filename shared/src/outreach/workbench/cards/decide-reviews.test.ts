import { expect, it } from 'vitest';
import { summarizeDecisions } from './decide-reviews';

const removed = { action: 'abnormal_removed', message: '已移除' };
const elsewhere = { action: 'noop_other_agent', message: '在其他助手中' };
const confirmed = { action: 'confirmed', message: '已处理' };
const full = { message: '名额已满' };

it.each([
  ['warning', '已移除', [removed, removed], []],
  ['warning', '已处理 2 项，其中 1 项数据异常已移除', [removed, confirmed], []],
  ['success', '在其他助手中', [elsewhere], []],
  ['success', '已批准 2 项待审批内容', [elsewhere, confirmed], []],
  ['warning', '1 成功 / 1 未入池（名额已满）', [removed], [full]],
  ['error', '1 项未入池（名额已满）', [], [full]],
])('summarizes several decisions: %s %s', (tone, message, done, failures) => {
  expect(summarizeDecisions(done, failures, 'outreach_pool_fill')).toEqual({ tone, message });
});
it('says "未入池" only for proposals that add a company to the pool', () => {
  expect(summarizeDecisions([], [full], 'outreach_complete').message).toBe('1 项未批准（名额已满）');
});
