import type { FileReference } from '@/conversation/types';
import type { FileLibraryItem } from '@/conversation/library/types';
import { formatFileSize } from '@/design/values/file-size';
import { referenceUid } from '@/conversation/library/file-reference';
import { toReferencePayload } from '@/conversation/library/reference-payload';
import { formatRelativeTime } from '@/platform/time';

export type ReferenceGroup = FileReference['source'];
/** One row of the file picker. */
export interface SlashEntry {
  uid: string;
  payload: FileReference;
  label: string;
  meta: string;
  group: ReferenceGroup;
}
export interface SlashSection {
  key: 'referenced' | ReferenceGroup;
  label: string;
  entries: SlashEntry[];
}

const SLASH_GROUP_ORDER: readonly ReferenceGroup[] = ['report', 'kb', 'attachment'];
const SLASH_GROUP_LABEL = {
  referenced: '已引用',
  report: '报告',
  kb: '企业档案',
  attachment: '对话附件',
} as const;

const entryGroupOf = ({ source }: FileReference): ReferenceGroup =>
  source === 'kb' || source === 'report' ? source : 'attachment';

export function toSlashEntry(item: FileLibraryItem): SlashEntry | null {
  const payload = toReferencePayload(item);
  if (!payload) return null;
  const meta = [
    item.location || item.chatName,
    item.updatedAt && formatRelativeTime(item.updatedAt),
    item.sizeBytes && formatFileSize(item.sizeBytes),
  ];
  return {
    uid: referenceUid(payload),
    payload,
    label: item.name,
    meta: meta.filter(Boolean).join(' · '),
    group: entryGroupOf(payload),
  };
}

function referencedEntry(payload: FileReference): SlashEntry {
  const group = entryGroupOf(payload);
  return {
    uid: referenceUid(payload),
    payload,
    label: payload.origin_file_name || payload.kb_path || payload.key || '未命名文件',
    meta: `${SLASH_GROUP_LABEL[group]} · ${SLASH_GROUP_LABEL.referenced}`,
    group,
  };
}

/** Referenced files are listed first and left out of their own group. */
export function buildSlashSections(
  entries: readonly SlashEntry[],
  files: readonly FileReference[],
): SlashSection[] {
  const referencedUids = new Set(files.map(referenceUid));
  const sections: SlashSection[] = [
    { key: 'referenced', label: SLASH_GROUP_LABEL.referenced, entries: files.map(referencedEntry) },
    ...SLASH_GROUP_ORDER.map((key) => ({
      key,
      label: SLASH_GROUP_LABEL[key],
      entries: entries.filter(({ uid, group }) => group === key && !referencedUids.has(uid)),
    })),
  ];
  return sections.filter((section) => section.entries.length > 0);
}
export const flattenSections = (sections: readonly SlashSection[]): SlashEntry[] =>
  sections.flatMap((section) => section.entries);
