export { loadedData, optionalData, useStoredReading, type ReadingState } from './reading-state';
export { useReading, withData, type Reading, type ReadingOptions } from './use-reading';
