import type { OutreachEmailRecord, OutreachEmailReply } from '../../model/email-record';

/** The customer's replies, latest last. Some records store a single reply in separate fields. */
export function getReplies(record: OutreachEmailRecord): OutreachEmailReply[] {
  if (record.replies?.length) return record.replies;
  if (!record.replied) return [];
  return [
    {
      event_id: record.reply_event_id ?? null,
      message_id: record.reply_message_id ?? null,
      subject: record.reply_subject ?? '',
      from_email: record.reply_from_email ?? '',
      preview: record.reply_preview ?? '',
      body_html: record.reply_body_html ?? '',
      body_text: record.reply_body_text ?? '',
      received_at: record.reply_received_at ?? record.replied_at ?? null,
      has_body: record.reply_has_body ?? false,
      body_truncated: record.reply_body_truncated ?? false,
      is_auto_reply: record.is_auto_reply ?? false,
    },
  ];
}
