import { describe, expect, test } from 'vitest';
import type { BackgroundCheckRecord } from '@/bgcheck/types';
import type { ProspectCompany } from '@/prospects/data/company';
import type { AccountName } from '../account/seed';
import { requestAs } from '../ask';
import { startAnswer } from '../chat/answer/start';
import { analysis } from '../chat/work/company-texts';
import { chats } from '../chat/seed';
import { findOr404 } from '../core/resource';
import { frozenClock, SECOND } from '../core/clock';
import { createService } from '../core/service';
import { FINDINGS } from './findings';

/** A signed-in user in a world with a frozen clock. */
function user(name: AccountName = 'complete') {
  const clock = frozenClock({ hold: true });
  const service = createService({ clock });
  const ask = requestAs(service, name);
  const json = async (method: string, path: string, body?: unknown) => (await ask(method, path, body)).json();
  let token = 0;
  return {
    clock,
    service,
    ask,
    json,
    pass: (seconds: number) => clock.advance(seconds * SECOND),
    create: (companies: string[], more = {}) =>
      json('POST', '/background-check/tasks', {
        client_token: `t${(token += 1)}`,
        source: 'info',
        confirmed: true,
        companies: companies.map((company_name) => ({ company_name })),
        ...more,
      }),
    /** The newest records as "name status". */
    records: async (count: number) =>
      ((await json('GET', '/background-check/companies')).data.items as BackgroundCheckRecord[])
        .slice(0, count)
        .map(({ company_name, status }) => `${company_name} ${status}`),
    queue: async () => (await json('GET', '/background-check/queue')).data,
    free: async () => (await json('GET', '/member/background-check-quota')).data.free_remaining,
    points: async () => (await json('GET', '/users/u-complete/points')).data.available_points,
  };
}

/** A task with one picture of a card. */
const card = (origin_file_name: string) => ({
  source: 'card',
  companies: undefined,
  card_files: [{ key: 'chat-image/a', mime_type: 'image/png', origin_file_name }],
});

describe('a background check', () => {
  test('is reported with a link to its report', async () => {
    const { create, pass, json } = user();
    await create(['Alpha GmbH']);
    for (let check = 0; check < 2; check += 1) {
      pass(30);
      await json('GET', '/background-check/queue');
    }
    const { items } = (await json('GET', '/inbox/messages')).data;
    const link = /^\/knowledge-base\/files\/report\/(\d+)$/.exec(items[0].deep_link);
    const files = (await json('GET', '/files?page_size=100')).data;
    expect(JSON.stringify(files)).toContain(`"id":${link?.[1]},`);
  });

  test('processes the queue one company at a time; list, queue and chat agree throughout', async () => {
    const { create, records, queue, pass, json } = user();
    const { data: first } = await create(['Alpha GmbH', 'Beta GmbH']);
    pass(1);
    const { data: second } = await create(['Gamma GmbH']);
    expect([first.task.status, second.task.status]).toEqual(['running', 'pending']);
    const chatRuns = async (id: number) => (await json('GET', `/chats/${id}/stream-status`)).data.active;
    const seen: unknown[] = [];
    for (let at = 1; at < 80; at += 6) {
      const [list, { used_companies, tasks }, isFirstRunning, isSecondRunning] = await Promise.all([
        records(3),
        queue(),
        chatRuns(first.task.chat_id),
        chatRuns(second.task.chat_id),
      ]);
      const active = list.filter((line) => /running|pending/.test(line));
      expect(used_companies).toBe(active.length);
      expect([isFirstRunning, isSecondRunning]).toEqual([
        list.includes('Alpha GmbH running') || list.includes('Beta GmbH running'),
        list.includes('Gamma GmbH running'),
      ]);
      expect(tasks).toHaveLength(new Set(active.map((line) => line.startsWith('Gamma'))).size);
      seen.push(list.map((line) => line.split(' ').at(-1)).join(' '));
      pass(6);
    }
    expect([...new Set(seen)]).toEqual([
      'pending running pending',
      'pending succeeded running',
      'running succeeded succeeded',
      'succeeded succeeded succeeded',
    ]);
  });

  test('catches up with everything that became due between requests', async () => {
    const { create, records, pass, json } = user();
    const { data } = await create(['Alpha GmbH', '查无此公司', 'Beta GmbH']);
    pass(600);
    expect(await records(3)).toEqual(['Alpha GmbH succeeded', '查无此公司 failed', 'Beta GmbH succeeded']);
    expect((await json('GET', `/background-check/tasks/${data.task.id}`)).data.task.status).toBe('partial');
    const { items } = (await json('GET', '/background-check/companies')).data;
    const starts = items
      .slice(0, 3)
      .map((record: BackgroundCheckRecord) => Date.parse(record.started_at ?? ''));
    expect([starts[1] - starts[0], starts[2] - starts[1]]).toEqual([25_000, 25_000]);
    const report = await json('GET', `/background-check/reports/content?key=${items[0].report_key}`);
    expect(report.data.content).toContain('# Alpha GmbH');
  });

  test('is charged once for repeated requests, and refunds what was not done', async () => {
    const { create, free, points, pass, json } = user();
    const [freeBefore, pointsBefore] = [await free(), await points()];
    expect(freeBefore).toBe(2);
    const companies = ['Alpha GmbH', 'Beta GmbH', 'Gamma GmbH'];
    const { data } = await create(companies, { client_token: 'same' });
    expect((await create(companies, { client_token: 'same' })).data.task.id).toBe(data.task.id);
    expect([await free(), await points()]).toEqual([0, pointsBefore - 10]);
    await json('POST', `/background-check/tasks/${data.task.id}/items/2/cancel`);
    expect([await free(), await points()]).toEqual([0, pointsBefore]);
    await json('POST', `/chats/${data.task.chat_id}/stop`);
    expect([await free(), await points()]).toEqual([1, pointsBefore]);
    pass(60);
    // A repeated retry has no effect; only cancelled companies start again and are charged again.
    for (const _press of [1, 2]) await json('POST', `/background-check/tasks/${data.task.id}/retry`);
    expect([await free(), await points()]).toEqual([0, pointsBefore - 10]);
  });

  test('keeps a task pending after one of its companies was cancelled', async () => {
    const { create, queue, json } = user();
    await create(['Alpha GmbH']);
    const { data } = await create(['Beta GmbH', 'Gamma GmbH']);
    await json('POST', `/background-check/tasks/${data.task.id}/items/1/cancel`);
    expect((await queue()).tasks).toMatchObject([{ status: 'running' }, { status: 'pending' }]);
  });

  test('shows its result in the profile of the prospect', async () => {
    const { create, json, pass } = user();
    const all = (await json('GET', '/prospect/companies?page_size=50')).data as ProspectCompany[];
    const company = all.find((one) => !one.has_background_check && !one.background_check_in_progress)!;
    await create([company.display_name ?? '']);
    pass(40);
    const { data } = await json('GET', `/prospect/companies/${company.id}`);
    const [checked] = data.chats.filter(({ files }: { files: object[] }) => files.length);
    expect(checked.additional_info.blocks[0].data).toContain(FINDINGS.conclusion);
  });

  test('reaches a company that becomes a customer later', async () => {
    const { create, service, json, pass } = user();
    await create(['Wollhaus Berger GmbH']);
    pass(40);
    const { data } = await json('POST', '/chats', { name: '新对话' });
    const chat = findOr404(service.world.get(chats), data.id);
    startAnswer(service.world, chat, '分析一下 Wollhaus Berger GmbH', analysis.script);
    pass(60);
    const found = await json('GET', '/prospect/companies?q=Wollhaus');
    expect(found.data).toMatchObject([{ has_background_check: true }]);
  });

  test('can be repeated for a customer whose report was deleted', async () => {
    const { json } = user();
    const items = (await json('GET', '/background-check/companies')).data.items as BackgroundCheckRecord[];
    const { record_id, prospect_company_basic_id: id } = items.find(
      ({ status, ...record }) => status === 'succeeded' && record.prospect_company_basic_id,
    )!;
    const isChecked = async () =>
      (await json('GET', `/prospect/companies/${id}`)).data.has_background_check as boolean;
    expect(await isChecked()).toBe(true);
    await json('POST', '/background-check/companies/delete', { record_id });
    expect(await isChecked()).toBe(false);
  });

  test('waits for confirmation when companies come from cards', async () => {
    const { create, records, queue, pass, json } = user();
    const { data } = await create([], card('名片.png'));
    const read = async () => (await json('GET', `/background-check/tasks/${data.task.id}`)).data;
    expect(await records(1)).toEqual(['（名片识别中） pending']);
    pass(7);
    const { task, items } = await read();
    expect([task.status, (await queue()).used_companies]).toEqual(['awaiting_confirm', 0]);
    await json('POST', `/background-check/tasks/${task.id}/confirm`, { accepted: true, companies: items });
    expect(await records(1)).toEqual([`${items[0].company_name} running`]);

    const { data: blank } = await create([], card('空白.png'));
    pass(7);
    expect((await json('GET', `/background-check/tasks/${blank.task.id}`)).data.task).toMatchObject({
      status: 'failed',
      error_code: 'card_recognition_empty',
    });
  });

  test('refuses tasks that exceed the queue, with the remaining capacity', async () => {
    const { create } = user('password');
    expect(await create(['A', 'B', 'C'])).toMatchObject({
      details: { limit: 20, used: 18, requested: 3, remaining: 2 },
    });
  });
});
