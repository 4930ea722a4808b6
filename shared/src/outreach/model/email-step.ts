export type OutreachEmailTone = 'professional' | 'friendly' | 'caring' | 'concise';
/** "points": the assistant writes the mail from the user's points. "template": the user writes it. */
export type OutreachAuthoringMode = 'points' | 'template';

export interface OutreachEmailAttachment {
  id: string;
  kind: 'constraint' | 'content';
  name: string;
  file_key: string;
  url?: string;
  size?: number;
  mime_type?: string;
}

/** One mail of an assistant's sequence; sent in list order. */
export interface OutreachEmailStep {
  id: string;
  title: string;
  goal: string;
  tone: OutreachEmailTone;
  content_points: string[];
  constraints: string[];
  notes: string;
  attachments: OutreachEmailAttachment[];
  /** See `source-template.ts`. */
  source_template?: string;
}
