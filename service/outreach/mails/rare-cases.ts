import { HOUR } from '../../core';
import type { MailReply, SentMail } from '../records';

/** A reply whose HTML tries to cover the client and to run scripts. */
const HOSTILE_HTML = `<style>body{display:none}</style><div style="position:fixed;inset:0;background:#fff">
<p>Hello Lin,</p><p>we like the <b>camping lanterns</b>. Please quote:</p>
<table border="1" cellpadding="6"><tr><th>Item</th><th>Qty</th></tr><tr><td>Lantern, 400 lm</td><td>500</td></tr><tr><td>Lantern, 800 lm</td><td>300</td></tr></table>
<p>Samples first, please. Our <a href="https://buyer.example/terms">terms</a> apply.</p></div>
<script>window.hacked = true</script><img src="x" onerror="window.hacked = true">
<img src="https://mail.example/web/tracking/open?id=1" width="1" height="1">`;
/** Two earlier replies to the same mail, already read. */
const earlierReplies = ({ event_id, at }: MailReply): MailReply[] =>
  ['Thanks, I am forwarding this to our buyer.', 'Could you also tell me about your certificates?'].map(
    (text, index) => ({
      event_id: event_id + 5 + index,
      at: new Date(Date.parse(at) + (index - 2) * (HOUR / 4)).toISOString(),
      text,
      is_auto_reply: false,
      is_read: true,
    }),
  );

/**
 * Adds rare cases to some of the first mails, so that they can be tested. The first reply has the time that
 * the seeded message centre entry shows.
 */
export function withRareCases(mails: SentMail[], answered_at: string): SentMail[] {
  const [first, second, third] = mails.filter(({ replies: [reply] }) => reply && !reply.is_auto_reply);
  if (first?.replies[0]) {
    first.replies[0].at = answered_at;
    first.replies.unshift(...earlierReplies(first.replies[0]));
  }
  if (second?.replies[0]) second.replies[0].html = HOSTILE_HTML;
  if (third?.replies[0]) {
    const { text } = third.replies[0];
    Object.assign(third.replies[0], { text: Array(60).fill(text).join('\n\n'), is_long: true });
  }
  const away = mails.find(({ replies: [reply] }) => reply?.is_auto_reply);
  if (away) away.is_old_form = true;
  return mails;
}
