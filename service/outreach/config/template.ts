import { recordOrEmpty } from '../../core';
import type { AgentRecord } from '../../agents/records';

export interface Template {
  subject: string;
  html: string;
}

/** Splits a stored template into the subject in its first line and the body. */
export function readTemplate(text: unknown): Template | null {
  const template = typeof text === 'string' ? text.trim() : '';
  const [, subject = '', html = template] = /^subject:\s*(.*)\n+([\s\S]*)$/i.exec(template) ?? [];
  return template ? { subject, html } : null;
}

function designerOf({ prompt_slots }: Pick<AgentRecord, 'prompt_slots'>) {
  const { authoring_mode, steps } = recordOrEmpty(recordOrEmpty(prompt_slots['email'])['email_designer']);
  return { authoring_mode, steps: Array.isArray(steps) ? steps.map(recordOrEmpty) : [] };
}

/** The user's mail templates; empty when the assistant writes the mails itself. */
export function templatesOf(agent: Pick<AgentRecord, 'prompt_slots'>): Template[] {
  const { authoring_mode, steps } = designerOf(agent);
  if (authoring_mode !== 'template') return [];
  return steps.flatMap(({ source_template }) => readTemplate(source_template) ?? []);
}

/** The points that a mail contains as they are. Others are instructions, which the stand-in cannot write out. */
export const pointsIn = ({ content_points }: Readonly<Record<string, unknown>>): string[] =>
  Array.isArray(content_points)
    ? content_points.map(String).filter((point) => !/[\p{sc=Han}{]/u.test(point))
    : [];
export const pointsOf = (agent: Pick<AgentRecord, 'prompt_slots'>): string[][] =>
  designerOf(agent).steps.map(pointsIn);
