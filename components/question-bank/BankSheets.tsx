import { useNavigation } from 'expo-router';
import type { Dispatch, SetStateAction } from 'react';
import { ReportSheet } from '@/components/report/ReportSheet';
import { MenuSheet } from '@/components/ui';
import {
  downloadQuestionBankImportTemplate,
  downloadQuestionBankItems,
  importQuestionBankItemsFromFile,
  type QuestionBank,
} from '@/lib/api/question-banks';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { runDownloadAndShare } from '@/lib/downloads';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import type { LocalFile } from '@/lib/platform/form-file';
import { importReport } from '@/lib/question-bank/import-report';
import { AiQuestionsDialog } from './AiQuestionsDialog';
import { DownloadFormatSheet } from './DownloadFormatSheet';
import { QuestionBankUploadSheet } from './QuestionBankUploadSheet';

export type BankSheet = 'menu' | 'export' | 'import' | 'generate' | 'report';

type Props = {
  bank: QuestionBank;
  opened: BankSheet | null;
  onOpen: Dispatch<SetStateAction<BankSheet | null>>;
  onShare: () => void;
  /** Questions have come into the bank. */
  onGrown: () => Promise<unknown>;
};

/** What can be done with a bank besides practising it. */
export function BankSheets({ bank, opened, onOpen, onShare, onGrown }: Props) {
  const navigation = useNavigation();
  const { id: bank_id } = bank;
  const isOwner = bank.viewer_relationship?.toLowerCase() === 'owner';
  const sheet = (name: BankSheet) => ({
    visible: opened === name,
    // Work that ends late closes no other sheet that was opened meanwhile.
    onClose: () => onOpen((now) => (now === name ? null : now)),
  });
  /** Who has gone on to another screen isn't told there. */
  const tell = (title: string, message: string) => navigation.isFocused() && alert(title, message);

  async function importFile(file: LocalFile) {
    const result = await importQuestionBankItemsFromFile({ bank_id, file });
    await onGrown();
    tell('导入完成', importReport(result));
  }
  return (
    <>
      <MenuSheet
        {...sheet('menu')}
        title="更多"
        rows={[
          { icon: 'share-outline', title: '分享', onPress: onShare },
          // The server takes questions from nobody but the owner.
          ...(isOwner && !IS_ANDROID_TEMP
            ? [{ icon: 'sparkles-outline', title: 'AI 出题', onPress: () => onOpen('generate') } as const]
            : []),
          ...(isOwner
            ? [{ icon: 'cloud-upload-outline', title: '批量导入', onPress: () => onOpen('import') } as const]
            : []),
          {
            icon: 'clipboard-outline',
            title: '组卷',
            onPress: () => openPath('/question-bank/compose', { id: String(bank_id) }),
          },
          { icon: 'albums-outline', title: '试卷中心', onPress: () => openPath('/question-bank/papers') },
          { icon: 'alert-circle-outline', title: '举报此题库', onPress: () => onOpen('report') },
          { title: '取消' },
        ]}
      />
      <DownloadFormatSheet
        {...sheet('export')}
        title="下载题目"
        description="导出后可通过『文件』或微信等应用保存。"
        onSelect={(format) =>
          runDownloadAndShare(() =>
            downloadQuestionBankItems({ bank_id, format, show_answer: true, show_explanation: true }),
          )
        }
      />
      <QuestionBankUploadSheet
        {...sheet('import')}
        onDownloadTemplate={(fmt) =>
          runDownloadAndShare(() => downloadQuestionBankImportTemplate({ bank_id, fmt }))
        }
        onImportFile={importFile}
      />
      <AiQuestionsDialog
        {...sheet('generate')}
        bankId={bank_id}
        onGenerated={(count) => {
          tell('AI 出题完成', `已生成 ${count} 道题，已入库。`);
          onGrown();
        }}
      />
      <ReportSheet {...sheet('report')} targetType="question_bank" targetId={bank_id} />
    </>
  );
}
