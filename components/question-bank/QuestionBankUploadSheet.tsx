import { alert } from '@/lib/platform/dialog';
import { pickDocumentForAiCreate } from '@/lib/platform/document-picker';
import type { LocalFile } from '@/lib/platform/form-file';
import { FileSheet } from './FileSheet';

const ROWS = [
  { key: 'xlsx', title: '下载 Excel 模板', subtitle: '.xlsx，含示例行' },
  { key: 'csv', title: '下载 CSV 模板', subtitle: '可用 Excel / WPS 另存为 CSV' },
  { key: 'import', title: '从文件导入', subtitle: '选择已填好的 .xlsx 或 .csv' },
] as const;
type TemplateFormat = Exclude<(typeof ROWS)[number]['key'], 'import'>;

const SHEETS = [
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'text/csv',
  'text/comma-separated-values',
  'application/csv',
];

type Props = {
  visible: boolean;
  onClose: () => void;
  /** Fetches and keeps an empty sheet, and tells the learner how that went. */
  onDownloadTemplate: (format: TemplateFormat) => Promise<unknown>;
  /** Takes in a sheet that was filled in; fails with the reason. */
  onImportFile: (file: LocalFile) => Promise<unknown>;
};

/** Brings questions into a bank from a sheet, for which it also offers templates. */
export function QuestionBankUploadSheet({ onDownloadTemplate, onImportFile, ...sheet }: Props) {
  async function importFile() {
    const picked = await pickDocumentForAiCreate(SHEETS);
    if (!picked) return;
    const file = { ...picked, name: picked.name || 'import.xlsx' };
    if (!/\.(xlsx|csv)$/i.test(file.name)) return alert('格式不对', '请选择 .xlsx 或 .csv 文件');
    await onImportFile(file).finally(sheet.onClose);
  }
  return (
    <FileSheet
      {...sheet}
      title="批量导入题目"
      description="请先下载模板编辑后，再选择文件上传。解析失败的行会跳过并提示。"
      rows={ROWS}
      onPick={(key) => (key === 'import' ? importFile() : onDownloadTemplate(key))}
    />
  );
}
