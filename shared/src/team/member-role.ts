export const isAdminRole = (role: string | null | undefined): boolean =>
  role === 'super_admin' || role === 'admin';
export const getRoleLabel = (role: string | null | undefined): string =>
  isAdminRole(role) ? '管理员' : '成员';
