export * from './alpha';
export * from './colors';
export * from './elevation';
export * from './scale';
export * from './tone';
