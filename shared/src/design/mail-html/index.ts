export * from './editor';
export * from './sanitize';
export * from './signature';
export * from './viewer';
