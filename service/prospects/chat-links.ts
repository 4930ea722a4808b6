import { FINDINGS } from '../background-check/findings';
import type { World } from '../core';
import { readMessages } from '../chat/message-store';
import { importsLastYear, verdictOn } from '../chat/work/company-facts';
import type { StoredMessage } from '../chat/records';
import { chats } from '../chat/seed';
import { namesFor } from '../outreach/texts/names';
import { translateMail } from '../outreach/texts/sentences';
import type { ProspectCompany } from './records';

interface Block {
  type: 'text' | 'list';
  title: string;
  data: unknown;
}

/** The result of a background check. */
const FINDINGS_BLOCKS: Block[] = [
  { type: 'text', title: '背调结论', data: `**${FINDINGS.conclusion}。** ${FINDINGS.terms}。` },
  {
    type: 'list',
    title: '背调依据',
    data: [
      { label: '风险信息', value: FINDINGS.risk },
      { label: '业务方向', value: `${FINDINGS.channels}，${FINDINGS.ownBrand}` },
      { label: '采购线索', value: FINDINGS.clue },
    ],
  },
];

const analysisBlocks = (company: ProspectCompany): Block[] => {
  const { display_name, industry, key_contact } = company;
  const [person] = key_contact;
  return [
    { type: 'text', title: '结论', data: `**${display_name}** ${verdictOn(company)}` },
    {
      type: 'list',
      title: '判断依据',
      data: [
        { label: '主营业务', value: industry || '未公开' },
        { label: '采购能力', value: `近一年进口 ${importsLastYear(company)} 票` },
        { label: '决策人', value: person ? `${person.name}（${person.title}）` : '暂未公开' },
      ],
    },
  ];
};

/** The mail that an answer quotes, with a Chinese translation. */
function quotedMail(world: World, { message }: StoredMessage, { user_id }: ProspectCompany) {
  const body = message
    .split('\n')
    .filter((line) => line.startsWith('>'))
    .map((line) => line.slice(2))
    .join('\n')
    .replaceAll('**', '');
  return { body, body_zh: translateMail(body, namesFor(world, user_id)) };
}

/** Whether an answer shows the company, alone or among those that it found. */
function mentionsCompany({ actions }: StoredMessage, company: ProspectCompany): boolean {
  return (actions ?? []).some((text) => {
    if (!/"(?:company_basic|batch_companies)"/.test(text)) return false;
    const action = JSON.parse(text) as { company_basic?: { id: number }; companies?: { id: number }[] };
    return [action.company_basic, ...(action.companies ?? [])].some((one) => one?.id === company.id);
  });
}

/** Reports of checks made before the company became one of the user's have no company in their key. */
const isReportOn = ({ report_key, report_name }: StoredMessage, { id, display_name }: ProspectCompany) =>
  report_key?.endsWith(`/check--${id}.md`) ||
  (report_key?.endsWith('/check--new.md') && report_name === `${display_name} 背景调查报告`);

/** The chats that dealt with a company: their analysis of the company and the reports that they wrote. */
export function chatLinksOf(world: World, company: ProspectCompany) {
  return world.ownedBy(chats, company.user_id).flatMap((chat) => {
    const messages = readMessages(world, chat);
    const reports = messages.filter((message) => isReportOn(message, company));
    const answers = messages.filter((message) => mentionsCompany(message, company));
    if (!answers.length && !reports.length) return [];
    const mail = answers.findLast(({ intent }) => intent?.includes('outreach_email'));
    const isAnalysed = answers.some((answer) => !answer.intent?.includes('outreach_email'));
    const files = reports.map(({ id, report_key, report_name }) => ({
      id,
      key: report_key ?? '',
      chat_id: chat.id,
      meta: { file_name: report_name ?? '' },
    }));
    const { id, name, created_at } = chat;
    const blocks = [
      ...(reports.length ? FINDINGS_BLOCKS : []),
      ...(isAnalysed ? analysisBlocks(company) : []),
    ];
    const additional_info =
      blocks.length || mail
        ? {
            ...(blocks.length && { blocks }),
            ...(mail && { outreach_email: quotedMail(world, mail, company) }),
          }
        : null;
    return [{ chat_id: id, chat: { id, name, created_at }, additional_info, files }];
  });
}
