import { Button } from '@/design/controls/button';
import { ensureExternalUrlScheme, OutsideLink, useOpenExternalUrl } from '@/design/controls/external-link';
import type { KeyContactCardProps } from './props';
import { channelText } from '../rules/contact-badges';
import { Channel } from './Channel';
import { formatLinkedinDisplayUrl } from './channels';
import styles from './contacts.module.css';
import { EmailChannel } from './EmailChannel';
import { LinkedInMark } from './LinkedInMark';
import { PhoneChannel } from './PhoneChannel';
import { useContactActions } from './use-contact-actions';

/** A contact with its channels and the paid actions for each. */
export function KeyContactCard(props: KeyContactCardProps) {
  const { contact, surfaceBackground, canUnlock } = props;
  const open = useOpenExternalUrl();
  const actions = useContactActions(props);
  const linkedin = channelText(contact.linkedin);
  return (
    <article className={styles.card} style={{ background: surfaceBackground }} aria-label={contact.name}>
      <header>
        <strong>{contact.name}</strong>
        <p>{/^unknown$/i.test(contact.title) ? 'Department unknown' : contact.title}</p>
      </header>
      <section>
        <EmailChannel {...props} actions={actions} />
      </section>
      <section>
        <PhoneChannel contact={contact} canUnlock={canUnlock} actions={actions} />
      </section>
      {linkedin ? (
        <section>
          <Channel
            Icon={LinkedInMark}
            action={
              <Button size="small" className={styles.action} onClick={() => open(linkedin)}>
                查看领英主页
              </Button>
            }
          >
            <OutsideLink
              className={styles.page}
              href={ensureExternalUrlScheme(linkedin)}
              onOpen={() => open(linkedin)}
            >
              领英主页
              <span className={styles.profileUrl}>{formatLinkedinDisplayUrl(linkedin)}</span>
            </OutsideLink>
          </Channel>
        </section>
      ) : null}
    </article>
  );
}
