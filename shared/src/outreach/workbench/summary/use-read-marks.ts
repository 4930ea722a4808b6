import { useRef, useState } from 'react';
import { markOutreachTodayPlanRead } from '../../calls/workbench';
import type { OutreachPlanSection } from '../../model/daily-digest';

/** Identifies one version of a section. It includes the content hash, since a section has the same key every day. */
const versionKeyOf = ({ key, content_hash }: OutreachPlanSection): string => `${key.trim()} ${content_hash}`;

/** The sections that the user has opened. The service stores them only for individual assistants, not for all together. */
export function useReadMarks(agentId: number | null) {
  const [readSections, setRead] = useState<readonly string[]>([]);
  /** Sections already reported to the service, so that a double click reports once. */
  const reported = useRef(new Set<string>());
  const isUnread = (section: OutreachPlanSection): boolean =>
    Boolean(section.unread && section.count > 0 && section.key.trim()) &&
    !readSections.includes(versionKeyOf(section));

  const markRead = async (section: OutreachPlanSection): Promise<void> => {
    const { key: name, unread, content_hash } = section;
    const [key, hash, versionKey] = [name.trim(), content_hash?.trim(), versionKeyOf(section)];
    if (!key || !hash || agentId === null || !unread || reported.current.has(versionKey)) return;
    reported.current.add(versionKey);
    const { error } = await markOutreachTodayPlanRead(agentId, { section_key: key, content_hash: hash });
    if (error !== undefined) reported.current.delete(versionKey);
    else setRead((current) => [...current, versionKey]);
  };
  return { isUnread, markRead };
}
