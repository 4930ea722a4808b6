import type { GalleryEntry } from '@/design/gallery-entry';
import { buildBlankEmailDesignerStep, buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import { ExampleSequence } from './ExampleSequence';

const written = buildDefaultOutreachEmailSteps().map((step, index) => ({
  ...step,
  source_template: `Subject: LED lights for {company_name} (${index + 1})\n\nDear {name},\n\nWe make outdoor lights.\nSamples leave in 7 days.\n\nBest regards`,
}));
const many = Array.from({ length: 11 }, (_, index) => ({
  ...buildBlankEmailDesignerStep(index + 1),
  id: `${index}`,
}));
const withFiles = buildDefaultOutreachEmailSteps().map((step) => ({
  ...step,
  content_points: [...step.content_points, '一条特别长的要点：'.repeat(12)],
  attachments: [{ id: 'a', kind: 'content' as const, name: '2026 春季目录.pdf', file_key: 'k' }],
}));

export default {
  title: '触达助手：内容模板',
  wide: true,
  states: {
    '宽 860': <ExampleSequence />,
    '宽 460': <ExampleSequence width={460} />,
    '宽 340，有附件': <ExampleSequence width={340} initialSteps={withFiles} />,
    固定模板: <ExampleSequence mode="template" initialSteps={written} />,
    '固定模板，宽 460': <ExampleSequence width={460} mode="template" initialSteps={written} hasError />,
    十一封: <ExampleSequence initialSteps={many} />,
    '精简布局，有错误': <ExampleSequence width={700} hideRecommendedFlow hideSignatureEditor hasError />,
    只读: <ExampleSequence initialSteps={withFiles} readOnly />,
    '只读，固定模板': <ExampleSequence width={460} mode="template" initialSteps={written} readOnly />,
  },
} satisfies GalleryEntry;
