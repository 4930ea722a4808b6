import { ACCOUNTS } from '../account/seed';
import { DAY } from '../core/clock';
import { part, type World } from '../core/world';
import { pdf, xlsx } from './documents';

/** A page or file of the company's knowledge base, as far as the library and the chats use it. */
export interface ArchiveFile {
  user_id: string;
  path: string;
  kind: 'page' | 'image' | 'resource' | 'upload';
  domain: string;
  mime: string;
  size: number;
  /** Text of a page; files make theirs when they are asked for. */
  markdown: string;
  is_favorite: boolean;
  updated_at: string;
}

const SHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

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

export const archive = part('kb-archive', ({ ago }): ArchiveFile[] => {
  const file = (path: string, kind: ArchiveFile['kind'], mime: string, size: number, markdown = '') => ({
    user_id: ACCOUNTS.complete.user_id,
    path,
    kind,
    domain: 'landeng.example',
    mime,
    size: markdown ? new TextEncoder().encode(markdown).length : size,
    markdown,
    is_favorite: path.includes('报价'),
    updated_at: ago(3 * DAY + size),
  });
  return [
    file('/公司介绍.md', 'page', 'text/markdown', 0, COMPANY),
    file('/产品/主推产品.md', 'page', 'text/markdown', 0, PRODUCTS),
    file('/产品/LED 灯具目录.pdf', 'upload', 'application/pdf', 3_482_112),
    file('/产品/出口报价表.xlsx', 'upload', SHEET, 48_210),
  ];
});

export const nameOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);

/** The bytes of a file of the knowledge base. */
export function archiveContent({ mime, markdown, path }: ArchiveFile): Uint8Array {
  if (markdown) return new TextEncoder().encode(markdown);
  if (mime === SHEET)
    return xlsx([
      ['型号', '名称', 'FOB 宁波（美元）', '起订量'],
      ['LD-210', '铝制筒灯', 4.8, 300],
      ['LC-36', '充电露营灯', 7.9, 300],
    ]);
  return pdf(`# ${nameOf(path)}\n\n${PRODUCTS}`);
}

export const archiveFile = (world: World, user_id: string, path: unknown): ArchiveFile | undefined =>
  world.get(archive).find((file) => file.user_id === user_id && file.path === path);
