/** What domains use to declare their data, routes, jobs and streams. */
export * from './call';
export * from './clock';
export * from './jobs';
export * from './letter-sum';
export * from './merge';
export * from './resource';
export * from './responses';
export * from './router';
export * from './stream';
export * from './text';
export * from './world';
