export { GeneralPressable, type PressableProps, type PressEvent } from './GeneralPressable';
export { noWebTabStop } from './no-web-tab-stop';
