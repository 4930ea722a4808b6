export { ControlGroup } from './ControlGroup';
export { useOneTabStop } from './use-one-tab-stop';
