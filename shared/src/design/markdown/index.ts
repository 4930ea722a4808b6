export { CodeBlock, CodeBlockFrame } from './CodeBlock';
export { CodeBlockLines } from './CodeBlockLines';
export { copyTextToClipboard } from './copy-text';
export * from './internal-file-link';
export { MermaidDiagram } from './MermaidDiagram';
export { preprocessContent } from './preprocess-content';
export * from './settings';
export { provideStoredFiles, type StoredFile, type StoredFiles } from './stored-files';
export { StreamMarkdownWrapper, type StreamMarkdownProps } from './StreamMarkdownWrapper';
