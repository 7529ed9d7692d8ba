import type { ComponentProps } from 'react';
import { FileSheet } from './FileSheet';

const FORMATS = [
  { key: 'pdf', title: 'PDF', subtitle: '适合打印，跨平台查看' },
  { key: 'docx', title: 'Word', subtitle: '可二次编辑' },
  { key: 'md', title: 'Markdown', subtitle: '纯文本，适合粘贴' },
  { key: 'json', title: 'JSON', subtitle: '结构化数据，便于导入' },
  { key: 'txt', title: 'TXT', subtitle: '最简纯文本' },
] as const;
export type DownloadFormat = (typeof FORMATS)[number]['key'];

type Props = Omit<ComponentProps<typeof FileSheet>, 'rows' | 'onPick'> & {
  /** Fetches and keeps the file, and tells the learner how that went. */
  onSelect: (format: DownloadFormat) => Promise<unknown>;
};

/** Asks as what kind of file questions are wanted, and stays until they are there. */
export function DownloadFormatSheet({ onSelect, ...sheet }: Props) {
  async function pick(format: DownloadFormat) {
    await onSelect(format);
    sheet.onClose();
  }
  return <FileSheet {...sheet} rows={FORMATS} onPick={pick} />;
}
