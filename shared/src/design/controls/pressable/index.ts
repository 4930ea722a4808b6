export { GeneralPressable, type PressableProps, type PressEvent, type PressState } from './GeneralPressable';
export { noWebTabStop } from './no-web-tab-stop';
