export { ActionMenu, buttonTrigger, type MenuAction } from './ActionMenu';
