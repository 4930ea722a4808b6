export { ActionMenu, buttonTrigger, type ActionMenuProps, type MenuAction } from './ActionMenu';
