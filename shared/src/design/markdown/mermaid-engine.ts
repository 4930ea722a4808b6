import { FORBIDDEN } from '@/design/mail-html/sanitize/forbidden';

type Mermaid = typeof import('mermaid').default;
let engine: Promise<Mermaid> | null = null;

const SLICES = [
  '#BBDEFB',
  '#FFE0B2',
  '#C8E6C9',
  '#F8BBD0',
  '#D1C4E9',
  '#FFCCBC',
  '#B2DFDB',
  '#FFF9C4',
  '#FFCDD2',
  '#CFD8DC',
  '#E1BEE7',
  '#C5E1A5',
];

function configure(mermaid: Mermaid, secondary: string): Mermaid {
  mermaid.initialize({
    startOnLoad: false,
    suppressErrorRendering: true,
    // The source is untrusted: no scripts or click handlers, and it must not override these settings.
    securityLevel: 'strict',
    secure: [
      'secure',
      'securityLevel',
      'startOnLoad',
      'maxTextSize',
      'maxEdges',
      'suppressErrorRendering',
      'themeCSS',
      'dompurifyConfig',
    ],
    // Labels may contain HTML, which could cover the client or navigate it away.
    dompurifyConfig: FORBIDDEN,
    theme: 'base',
    themeVariables: {
      primaryColor: '#E3F2FD',
      primaryTextColor: '#1E293B',
      primaryBorderColor: '#64748B',
      lineColor: '#64748B',
      secondaryColor: secondary,
      // A light background in both themes, as the label text is always dark.
      edgeLabelBackground: '#EFF2F5',
      tertiaryColor: '#F3E5F5',
      ...Object.fromEntries(SLICES.map((color, index) => [`pie${index + 1}`, color])),
    },
    flowchart: { useMaxWidth: true, htmlLabels: true, curve: 'basis' },
  });
  return mermaid;
}

/** Loads mermaid when the first diagram is shown. */
export const loadMermaid = (secondary: string): Promise<Mermaid> =>
  (engine ??= import('mermaid').then(
    (module) => configure(module.default, secondary),
    (error: unknown) => {
      engine = null;
      throw error;
    },
  ));
