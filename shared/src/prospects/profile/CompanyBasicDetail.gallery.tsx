import type { GalleryEntry } from '@/design/gallery-entry';
import { reachable, Stage } from '../examples/example-lists';
import type { ProspectCompany } from '../data/company';
import { CompanyBasicDetail } from './CompanyBasicDetail';
import { CompanyDetailScopedContent } from './CompanyDetailScopedContent';
import type { CompanyBasicDetailProps } from './props';

const nothing = () => undefined;
const report = { id: 1, key: 'a.md', meta: { file_name: 'Casa Brillante 背景调查报告' } };
const company: ProspectCompany = {
  ...reachable,
  industry: '照明批发',
  location: 'Valencia, 西班牙',
  phone: '+34 960 555 010',
  email_addresses: ['info@casa.example', 'compras@casa.example'],
  // The service's value for a web site that does not respond.
  website_url: 'unreachable',
  facebook: 'https://social.example/casa',
  linkedin: 'https://people.example/casa',
  whatsapp: '+34 600 555 010',
  trade_presence: [
    { data_source: '中国', total: 33, start_date: '2025-12-01', end_date: '2026-11-30' },
    { data_source: '全球', total: 1284, start_date: '2025-12-01', end_date: '2026-11-30' },
  ],
  chats: [
    {
      chat_id: 7,
      chat: { id: 7, name: '西班牙灯具批发商，谁在从中国采购户外灯具', created_at: '2026-03-07T01:05:00' },
      files: [report, { ...report, id: 2 }, { ...report, id: 3 }],
      additional_info: {
        blocks: [
          { type: 'text', title: '结论', data: '**值得跟进。** 连续三年从宁波采购户外灯具。' },
          {
            type: 'list',
            title: '依据',
            data: [
              { label: '采购频率', value: '每季度一次，最近一次是十一月' },
              { label: '现有供应商', value: '两家，都在浙江' },
            ],
          },
        ],
        outreach_email: {
          body: 'Dear Marisol,\n\nyour spring range has just gone online. We make the lamps beside it.\n\nBest regards',
          body_zh: '您好 Marisol：\n\n贵司的春季新品刚刚上线，我们生产与之相配的灯具。',
        },
      },
    },
    { chat_id: 8, chat: { id: 8, name: '给 Marisol 的报价', created_at: '2026-11-20T08:00:00' } },
  ],
};

const show = (width: number, height: number, props: Partial<CompanyBasicDetailProps> = {}) => (
  <Stage width={width} height={height} state={{ refreshSpecificCompany: () => new Promise(nothing) }}>
    <CompanyBasicDetail
      company={company}
      onOpenChatComposer={nothing}
      onOpenReportPreviewTab={nothing}
      onOpenAnalysisTab={nothing}
      {...props}
    />
  </Stage>
);
const withoutContacts = { ...company, key_contact: [], trade_presence: null, chats: null };

/** The profile as embedded in each screen. */
export default {
  title: '潜客资料',
  wide: true,
  states: {
    面板: show(640, 1500),
    窄面板: show(420, 2100, { selectedChatId: 7, onBackToAnalysisList: nothing }),
    联系人待挖掘: show(640, 620, { company: withoutContacts }),
    没有找到联系人: show(640, 620, { company: { ...withoutContacts, company_empty: true } }),
    只知道名称: show(640, 620, { company: { id: 99, display_name: 'Casa Brillante S.L.' } }),
    别人的公司: show(640, 620, { company: { ...withoutContacts, user_id: 'x' } }),
    触达概览: show(640, 900, { embedded: true, hideAiAnalysis: true }),
    标签页: (
      <Stage width={640} height={1900}>
        <CompanyDetailScopedContent company={company} initialChatId={7} onOpenChatComposer={nothing} />
      </Stage>
    ),
  },
} satisfies GalleryEntry;
