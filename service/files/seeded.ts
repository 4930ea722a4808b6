import type { ChatMessageFile, FileReference } from '@/conversation/types';
import { historyOf } from '../chat/history/build';
import type { ChatRecord } from '../chat/records';
import { ACCOUNTS } from '../account/seed';
import { chats } from '../chat/seed';
import type { World } from '../core';
import { avatarPicture } from '../storage/pictures';
import { docx } from './docx';
import { pdf } from './pdf';
import { xlsx } from './xlsx';
import { extraFiles } from './extra-files';
import type { FileRecord } from './records';

interface SeededFile {
  record: FileRecord;
  content: Uint8Array;
}

const CARDS = xlsx([
  ['姓名', '公司', '国家', '邮箱'],
  ['Katrin Albers', 'Silberbach Handels GmbH', '德国', 'katrin.albers@silberbach.example'],
  ['Piotr Lasota', 'Srebrna Hurt Sp. z o.o.', '波兰', 'piotr.lasota@srebrna.example'],
  ['Giulia Ferraris', 'Lumina Forniture S.r.l.', '意大利', ''],
]);

const PHOTO = avatarPicture([168, 124, 84], 240);
const QUOTATION = docx('# 报价单\n\nLED 筒灯，起订量 300 件。');
const CATALOGUE = pdf(
  '# LED Lighting Catalogue\n\nDownlights, lanterns and garden lights.\n\n室内与户外照明产品目录',
);

/** Sample content that matches the file type. */
function sampleContent(name: string): Uint8Array {
  if (name.endsWith('.png')) return PHOTO;
  if (name.endsWith('.xlsx')) return CARDS;
  return name.endsWith('.docx') ? QUOTATION : CATALOGUE;
}

const isUpload = (one: ChatMessageFile | FileReference): one is ChatMessageFile => !('source' in one);

/** Reports and attachments of the seeded conversations, and some files from other sources. */
export function seededFiles(world: World): SeededFile[] {
  let id = 300;
  const file = (
    chat: ChatRecord,
    source: FileRecord['source'],
    key: string,
    file_name: string,
    mime_type: string,
    text: Uint8Array | string,
  ): SeededFile => {
    const content = typeof text === 'string' ? new TextEncoder().encode(text) : text;
    id += 1;
    const record: FileRecord = {
      id,
      user_id: chat.user_id,
      key,
      source,
      chat_id: chat.id,
      chat_name: chat.name,
      favorite_item_id: id % 5 ? null : id,
      meta: { file_name, mime_type, size: content.length },
      created_at: chat.last_message_created_at,
    };
    return { record, content };
  };
  const customsFile = (chat: ChatRecord) => {
    const seededFile = file(
      chat,
      'other',
      `customs/${chat.user_id}/${chat.id}.json`,
      `${chat.company_name} 海关数据.json`,
      'application/json',
      JSON.stringify({ company: chat.company_name }),
    );
    seededFile.record.meta.tendata_id = chat.id;
    return seededFile;
  };
  const all = world.get(chats).filter((chat) => chat.id < 10_000);
  const ofConversations = all.flatMap((chat) => {
    const { messages, reports } = historyOf(chat);
    const uploads = messages.flatMap(({ files = [] }) => files.filter(isUpload));
    return [
      ...reports.map(({ key, name, markdown }) =>
        file(chat, 'report', key, `${name}.md`, 'text/markdown', markdown),
      ),
      ...(chat.company_name && !chat.report_count ? [customsFile(chat)] : []),
      ...uploads.map(({ key, origin_file_name: name, mime_type }) =>
        file(chat, 'attachment', key, name, mime_type, sampleContent(name)),
      ),
    ];
  });
  const older = all.filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id).toReversed();
  const extra = (older.length ? extraFiles() : []).map(({ source, name, mime, content }, index) => {
    const chat = older[index % older.length]!;
    const bucket = source === 'attachment' ? 'chat-image/' : '';
    const seededFile = file(chat, source, `${bucket}kept/${chat.user_id}/${index}`, name, mime, content);
    // The chats of these reports have been deleted.
    if (source === 'report') Object.assign(seededFile.record, { chat_id: 0, chat_name: '' });
    return seededFile;
  });
  return [...ofConversations, ...extra];
}
