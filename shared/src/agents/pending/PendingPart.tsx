import { EmptyNotice } from '@/design/controls/loading';

/** Stands where a part of a screen is still being built, and says so. Gone with the last one. */
export const PendingPart = ({ title }: { title: string }) => <EmptyNotice text={`${title}还在准备中`} />;
