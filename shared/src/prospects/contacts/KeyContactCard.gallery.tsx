import type { GalleryEntry } from '@/design/gallery-entry';
import type { ProspectKeyContact } from '../data/key-contact';
import { Stage } from '../examples/example-lists';
import { KeyContactCard } from './KeyContactCard';

const withoutChannels: ProspectKeyContact = {
  contact_uid: 'a',
  name: 'Marisol Ortega',
  title: 'Jefa de compras',
  email: '',
  email_status: 'unknown',
  email_locked: false,
};
const reachable: ProspectKeyContact = {
  ...withoutChannels,
  email: 'm.ortega@casa.example',
  email_status: 'valid',
  email_verified_at: '2026-03-07T01:05:00',
  phone: '+34600555010',
  whatsapp: '+34 600 555 010',
  whatsapp_checked_at: '2026-03-07T01:05:00',
  linkedin: 'https://people.example/marisol/',
};
const unverified: ProspectKeyContact = {
  ...reachable,
  name: 'Maximiliana von Hohenstein-Wittgenstein zu Silberbach',
  title: 'unknown',
  email: 'maximiliana.von.hohenstein-wittgenstein@internationale-handelsgesellschaft.example',
  email_status: 'invalid',
  email_verified_at: undefined,
  whatsapp: undefined,
  whatsapp_status: 'invalid',
  linkedin: undefined,
};
const nothing = () => undefined;

const renderAt = (width: number, height: number, canUnlock = true) => (
  <Stage width={width} height={height}>
    <div style={{ display: 'grid', gap: 12, padding: 12, gridTemplateColumns: 'minmax(0, 1fr)' }}>
      {[reachable, unverified, withoutChannels, { ...withoutChannels, has_email: false }].map(
        (contact, index) => (
          <KeyContactCard
            key={index}
            contact={contact}
            surfaceBackground="var(--c-bg-2)"
            companyBasicId={1}
            canUnlock={canUnlock}
            onUnlocked={nothing}
            onOpenEmailVerificationGuide={nothing}
          />
        ),
      )}
    </div>
  </Stage>
);

export default {
  title: '联系人',
  wide: true,
  states: { 自己的潜客: renderAt(336, 1000), 别人的潜客: renderAt(336, 1000, false), 宽: renderAt(640, 900) },
} satisfies GalleryEntry;
