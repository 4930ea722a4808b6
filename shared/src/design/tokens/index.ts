export * from './alpha';
export * from './breakpoints';
export * from './colors';
export * from './elevation';
export * from './layers';
export * from './scale';
export * from './tone';
