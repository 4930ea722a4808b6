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
    const section_key = section.key.trim();
    const content_hash = section.content_hash?.trim();
    if (agentId === null || !section.unread || !section_key || !content_hash) return;
    const versionKey = versionKeyOf(section);
    if (reported.current.has(versionKey)) return;
    reported.current.add(versionKey);
    const { error } = await markOutreachTodayPlanRead(agentId, { section_key, content_hash });
    if (error !== undefined) reported.current.delete(versionKey);
    else setRead((current) => [...current, versionKey]);
  };
  return { isUnread, markRead };
}
