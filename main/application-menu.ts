import { app, Menu, type MenuItemConstructorOptions } from 'electron';

/** Electron's default labels are English. */
const macMenu = (): MenuItemConstructorOptions[] => [
  {
    role: 'appMenu',
    submenu: [
      { role: 'about', label: `关于${app.name}` },
      { type: 'separator' },
      { role: 'hide', label: `隐藏${app.name}` },
      { role: 'hideOthers', label: '隐藏其他' },
      { role: 'unhide', label: '全部显示' },
      { type: 'separator' },
      { role: 'quit', label: `退出${app.name}` },
    ],
  },
  {
    role: 'editMenu',
    label: '编辑',
    submenu: [
      { role: 'undo', label: '撤销' },
      { role: 'redo', label: '重做' },
      { type: 'separator' },
      { role: 'cut', label: '剪切' },
      { role: 'copy', label: '复制' },
      { role: 'paste', label: '粘贴' },
      { role: 'pasteAndMatchStyle', label: '粘贴并匹配样式' },
      { role: 'selectAll', label: '全选' },
    ],
  },
];

/**
 * The client draws its own commands. On macOS the menu is still needed, because the shortcuts ⌘C, ⌘V, ⌘X, ⌘A
 * and ⌘Q depend on it.
 */
export function setApplicationMenu(): void {
  Menu.setApplicationMenu(process.platform === 'darwin' ? Menu.buildFromTemplate(macMenu()) : null);
}
