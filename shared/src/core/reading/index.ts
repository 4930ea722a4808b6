export { useReading, type Reading, type ReadingOptions } from './use-reading';
