import type { GalleryEntry } from '@/design/gallery-entry';
import type { ProspectCompany } from '../data/company';
import { reachable, Stage } from '../examples/example-lists';
import { ProspectCompanyEditForm } from './ProspectCompanyEditForm';

const nothing = () => undefined;
const show = (width: number, height: number, company: ProspectCompany) => (
  <Stage width={width} height={height}>
    <div style={{ height: '100%', overflowY: 'auto', background: 'var(--c-bg-1)' }}>
      <ProspectCompanyEditForm company={company} onCancel={nothing} onSaved={nothing} />
    </div>
  </Stage>
);

export default {
  title: '编辑潜客资料',
  wide: true,
  states: {
    面板: show(640, 1000, reachable),
    没有联系人: show(480, 1000, { id: 2, display_name: 'Lumen & Co', key_contact: [] }),
    很窄: show(340, 1000, { ...reachable, id: 3 }),
  },
} satisfies GalleryEntry;
