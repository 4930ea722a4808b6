import { ACCOUNTS } from '../account/seed';
import { DAY } from '../core/clock';
import { part, type Seeding } from '../core/world';
import { pdf, xlsx } from '../files/documents';
import type { KbFile, KbFileFacts, KbRevision, KbTask } from './records';
import { write, type Commit, type KbLists } from './write';

/** Who has set one up. */
export const knowledgeBases = part('knowledge-bases', (): Record<string, object> => ({}));

const SITE = 'landeng.example';
const COMPANY = `# 公司介绍

宁波澜灯照明成立于 2009 年，有 140 名员工和两条装配线，为欧洲 11 个国家的批发商供货。

- 主营：LED 筒灯、露营灯、太阳能庭院灯
- 月产能：40,000 件
- 认证：CE、RoHS，ENEC 办理中
`;
const PRODUCTS = `# 主推产品

| 型号 | 名称 | FOB 宁波 | 起订量 |
| --- | --- | ---: | ---: |
| LD-210 | 铝制筒灯 | $4.80 | 300 |
| LC-36 | 充电露营灯 | $7.90 | 300 |
| LS-08 | 太阳能庭院灯 | $6.40 | 500 |
`;
const PRICES = [
  ['型号', '名称', 'FOB 宁波（美元）', '起订量'],
  ['LD-210', '铝制筒灯', 4.8, 300],
  ['LC-36', '充电露营灯', 7.9, 300],
];
const upload = (mime: string): Partial<KbFileFacts> => ({ kind: 'upload', mime });

/** What has happened to the seeded knowledge base, and how long ago. */
const history = (): [since: number, Commit][] => [
  [
    20 * DAY,
    {
      kind: 'build',
      summary: `已从 ${SITE} 整理 2 个页面`,
      changes: [
        {
          path: '/wiki/公司介绍.md',
          content: COMPANY.replace('140 名', '120 名'),
          facts: { domain: SITE },
        },
        { path: '/wiki/产品/主推产品.md', content: PRODUCTS, facts: { domain: SITE } },
      ],
    },
  ],
  [
    9 * DAY,
    {
      kind: 'upload',
      summary: '已收录 2 个上传的文件',
      changes: [
        {
          path: '/src/uploads/产品/LED 灯具目录.pdf',
          content: pdf(`# LED 灯具目录\n\n${PRODUCTS}`),
          facts: upload('application/pdf'),
        },
        {
          path: '/src/uploads/产品/出口报价表.xlsx',
          content: xlsx(PRICES),
          facts: upload('application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'),
        },
      ],
    },
  ],
  [
    3 * DAY,
    {
      kind: 'file_update',
      summary: '更新公司介绍中的员工人数',
      changes: [{ path: '/wiki/公司介绍.md', content: COMPANY }],
    },
  ],
];

/** The lists as the past changes have left them; each part keeps its own. */
function seeded({ ago }: Seeding): KbLists {
  const lists: KbLists = { files: [], revisions: [], tasks: [] };
  let id = 100;
  const newId = (kind: string) => `${kind}-${(id += 1)}`;
  for (const [since, commit] of history())
    write(lists, ACCOUNTS.complete.user_id, commit, { time: ago(since), newId });
  for (const file of lists.files) file.is_favorite = file.path.includes('报价');
  return lists;
}

export const kbFiles = part('kb-files', (seeding): KbFile[] => seeded(seeding).files);
export const kbRevisions = part('kb-revisions', (seeding): KbRevision[] => seeded(seeding).revisions);
export const kbTasks = part('kb-tasks', (seeding): KbTask[] => seeded(seeding).tasks);
