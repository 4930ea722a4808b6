import type { AccountName } from '../../account/seed';
import { DAY, HOUR, MINUTE } from '../../core';
import { pdf } from '../../files/pdf';
import { xlsx, XLSX_TYPE } from '../../files/xlsx';
import { avatarPicture } from '../../storage/pictures';
import type { KbFileFacts, KbTask } from '../records';
import type { Commit, KbChange } from '../write-changes';
import { LONG_BUILD } from '../build/progress';
import { EXAMPLE_DOCUMENTS } from '../build/example';
import { documentsOf, pagesOf, type Company } from './profile';

/** An event in the history of a seeded knowledge base: a change, a task, or both. */
interface HistoryEvent {
  /** Age in milliseconds. */
  since: number;
  commit?: Commit;
  task?: Partial<KbTask>;
}

export const LANDENG: Company = { name: '宁波澜灯照明', site: 'landeng.example' };
export const HARBOUR: Company = { name: '海岬照明', site: 'haijia.example' };
export const HILLS: Company = { name: '南岭灯饰', site: 'nanling.example' };

const PRICES = [
  ['型号', '名称', 'FOB 宁波（美元）', '起订量'],
  ['LD-210', '铝制筒灯', 4.8, 300],
  ['LC-36', '充电露营灯', 7.9, 300],
];
const uploaded = (path: string, mime: string, content: KbChange['content']): KbChange => ({
  path: `/src/uploads/${path}`,
  content,
  facts: { kind: 'upload', mime },
});
const pictured = (name: string, hue: [number, number, number], facts: Partial<KbFileFacts>): KbChange => ({
  path: `/src/${LANDENG.site}/images/${name}.png`,
  content: avatarPicture(hue, 320),
  facts: { kind: 'image', mime: 'image/png', domain: LANDENG.site, ...facts },
});

/** A file that the web site offers for download; not all of them could be read. */
const offered = (name: string, status: KbFileFacts['status']): KbChange => ({
  path: `/src/${LANDENG.site}/files/${name}.pdf`,
  content: pdf(`# ${name}`),
  facts: { kind: 'resource', mime: 'application/pdf', domain: LANDENG.site, status },
});

const pages = pagesOf(LANDENG);
const documents = documentsOf(LANDENG);
/** A page of the seeded site; with `now` and `before` an earlier version of it. */
function page(path: string, currentText?: string, earlierText = ''): KbChange {
  const change = [...pages, ...documents].find((one) => one.path === path);
  if (!change) throw new Error(`There is no page ${path}`);
  return currentText && typeof change.content === 'string'
    ? { ...change, content: change.content.replace(currentText, earlierText) }
    : change;
}
const ABOUT = '/wiki/公司介绍.md';
const TERMS = '/wiki/交付与服务/起订量与交期.md';
const SERVICE = '/wiki/交付与服务/售后.md';
const PROFILE = '/deliverables/company-profile.md';
const FAQ = '/wiki/常见问题.md';
const LATE = ['/wiki/公司动态/index.md', '/wiki/认证与质量/认证.md'];

/** A change this many days ago; `task` differs from that of a successful one. */
const changed = (
  daysAgo: number,
  kind: Commit['kind'],
  summary: string,
  changes: KbChange[],
  task: Partial<KbTask> = {},
): HistoryEvent => ({ since: daysAgo * DAY, commit: { kind, summary, changes }, task });

/** The result of reading the seeded web site. */
const siteRead = (used: number, allocated: number) =>
  ({ url: `https://${LANDENG.site}`, status: 'done', used, allocated }) as const;

/** More edits of one page than versions are stored, so that the first ones have been removed. */
const manyEdits: HistoryEvent[] = Array.from({ length: 51 }, (_, edit) =>
  changed(59 - edit / 3, 'file_update', '更新常见问题中的账期', [
    edit < 50 ? page(FAQ, '60 天账期', `${edit + 10} 天账期`) : page(FAQ),
  ]),
);

/** One event of every kind. */
const fullHistory = (): HistoryEvent[] => [
  changed(
    60,
    'build',
    `已从 ${LANDENG.site} 整理 22 个页面`,
    [
      ...pages.filter(({ path }) => !LATE.includes(path) && path !== ABOUT && path !== TERMS),
      page(ABOUT, '140 名', '120 名'),
      page(TERMS, '30 天', '35 天'),
      pictured('ld-210', [168, 124, 84], { publicAddress: 'works' }),
      pictured('lc-36', [84, 124, 168], { publicAddress: 'broken' }),
      pictured('ls-08', [104, 148, 96], {}),
      offered('CE 证书', 'ok'),
      offered('产品手册 2024', 'partial'),
      offered('经销商价格', 'blocked'),
      offered('旧版图册', 'unsupported'),
      ...documents.slice(1),
      page(PROFILE, '140 名', '120 名'),
    ],
    { collected: 22, sites: [siteRead(22, 24)] },
  ),
  ...manyEdits,
  changed(
    40,
    'upload',
    '已收录 2 个上传的文件',
    [
      uploaded('产品/LED 灯具目录.pdf', 'application/pdf', pdf('# LED 灯具目录\n\n筒灯、露营灯与庭院灯')),
      uploaded('产品/出口报价表.xlsx', XLSX_TYPE, xlsx(PRICES)),
    ],
    { collected: 2 },
  ),
  changed(
    30,
    'supplement',
    '补充了 2 个页面，1 个站点没有读到',
    LATE.map((path) => page(path)),
    {
      mode: 'deep',
      status: 'partial',
      collected: 2,
      sites: [
        siteRead(2, 12),
        { ...siteRead(0, 12), url: 'https://old.landeng.example', status: 'failed', reason: 'unreachable' },
      ],
    },
  ),
  changed(20, 'file_update', '更新员工人数', [page(ABOUT, '140 名', '130 名')]),
  changed(12, 'file_delete', '删除售后说明', [{ path: SERVICE, content: null }]),
  changed(11, 'file_restore', '恢复售后说明', [page(SERVICE)]),
  changed(10, 'file_update', '售后说明补充了退换流程', [
    page(
      SERVICE,
      '在下一单补发。',
      '在下一单补发。\n\n## 退换流程\n\n1. 拍照并注明批次号\n2. 两个工作日内答复',
    ),
  ]),
  changed(9.5, 'file_update', '售后说明恢复简短', [page(SERVICE)]),
  { since: 9 * DAY, task: { mode: 'enrich', noop: true, message: '内容与已有资料相同', collected: 1 } },
  { since: 8 * DAY, task: { status: 'failed', message: '官网暂时打不开，请稍后重试' } },
  { since: 7 * DAY, task: { status: 'cancelled', message: '已取消' } },
  changed(5, 'kb_restore', '恢复到较早的版本', [page(ABOUT, '140 名', '120 名')]),
  changed(3, 'file_update', '更新公司介绍中的员工人数', [page(ABOUT)]),
  changed(2, 'rebuild', '重新读取官网，更新了 2 个页面', [page(TERMS), page(PROFILE)], {
    mode: 'fast',
    collected: 24,
    sites: [siteRead(24, 24)],
  }),
];

/** A single build from a web site. */
function builtFrom(company: Company): HistoryEvent[] {
  const own = pagesOf(company);
  const summary = `已从 ${company.site} 整理 ${own.length} 个页面`;
  return [changed(25, 'build', summary, [...own, ...documentsOf(company)], { collected: own.length })];
}

/** A build from two files, with only one of the three documents. */
function fromFiles(): HistoryEvent[] {
  const text = '青屿五金，成立于 2015 年，主营铰链与滑轨。';
  const about = { path: '/wiki/上传资料/公司介绍.md', text: `# 公司介绍\n\n${text}\n` };
  const prices = [
    ['型号', '名称', 'FOB 宁波（美元）', '起订量'],
    ['QJ-35', '缓冲铰链', 0.85, 2000],
    ['QH-45', '三节滑轨', 2.4, 1000],
  ];
  const changes = [
    uploaded('公司介绍.txt', 'text/plain', text),
    uploaded('报价.xlsx', XLSX_TYPE, xlsx(prices)),
    { path: about.path, content: about.text, facts: { sources: ['/src/uploads/公司介绍.txt'] } },
    ...EXAMPLE_DOCUMENTS.slice(0, 1),
  ];
  return [changed(6, 'upload', '已收录 2 个上传的文件', changes, { collected: 2 })];
}

/** Twelve sources without any page. */
function onlySources(): HistoryEvent[] {
  const changes = Array.from({ length: 12 }, (_, index) =>
    uploaded(`扫描件/第 ${index + 1} 页.txt`, 'text/plain', `扫描件第 ${index + 1} 页`),
  );
  return [changed(4, 'upload', '已收录 12 个上传的文件', changes, { status: 'partial', collected: 12 })];
}

const FAILED: HistoryEvent[] = [
  { since: 5 * HOUR, task: { status: 'failed', stage: 'collect', message: '官网打不开，请检查网址后重试' } },
];

let cachedHistories: Partial<Record<AccountName, HistoryEvent[]>> | undefined;
/** The history of each account that has a knowledge base. Created on first use. */
export const histories = () =>
  (cachedHistories ??= {
    complete: fullHistory(),
    quota: builtFrom(HARBOUR),
    expired: builtFrom(HILLS),
    nopoints: fromFiles(),
    admin: onlySources(),
    password: FAILED,
    invited: [{ since: 15 * MINUTE, task: { taskId: LONG_BUILD, finishedAt: null } }],
  });
