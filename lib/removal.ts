import type { IconName } from './theme/icon-name';

/** How a thing leaves its list: the button, the question before it, and the call. */
export type Removal = {
  icon: IconName;
  /** Says what it takes away, too. */
  label: string;
  title: string;
  message: string;
  /** The button that does it, if not "删除". */
  yes?: string;
  remove: () => Promise<unknown>;
  failed?: string;
  /** Stands in for a failure without words. */
  otherwise?: string;
};

export const toBin = (
  what: string,
  remove: () => Promise<unknown>,
  publishedIn?: string | null,
): Removal => ({
  icon: 'trash-outline',
  label: `删除${what}`,
  title: '确认删除',
  message: `将${what}移入回收站？${publishedIn ? `频道「${publishedIn}」的读者也会看不到它。` : ''}`,
  remove,
  otherwise: '删除失败',
});
