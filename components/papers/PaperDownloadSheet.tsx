/*
 * Lets the reader choose between a copy with answers and one without, then downloads the paper in
 * the file format picked. The sheet is open exactly while it is given a paper.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { DownloadFormatSheet } from '@/components/question-bank/DownloadFormatSheet';
import { ChipRow } from '@/components/ui';
import { downloadTestPaper, type TestPaper } from '@/lib/api/test-papers';
import { runDownloadAndShare } from '@/lib/downloads';

const COPIES = [
  { value: 'student', label: '学生版' },
  { value: 'teacher', label: '教师版（含答案）' },
] as const;

type Props = { paper: TestPaper | null; onClose: () => void };

/** Asks for which readers a paper is wanted, and as what kind of file. */
export function PaperDownloadSheet({ paper, onClose }: Props) {
  // Starts with the copy that has no answers. The choice outlasts closing as long as the component
  // stays mounted, since closing only sets paper to null.
  const [mode, setMode] = useState<(typeof COPIES)[number]['value']>('student');
  // It renders without a paper too, so the title needs its fallback and the download its check.
  return (
    <DownloadFormatSheet
      visible={paper !== null}
      onClose={onClose}
      title={paper ? `下载「${paper.title}」` : '下载试卷'}
      description="请选择文件格式；学生版不含答案，教师版含答案解析。"
      extraHeader={
        <View style={{ paddingHorizontal: 20, paddingTop: 10 }}>
          <ChipRow filled options={COPIES} value={mode} onChange={setMode} />
        </View>
      }
      onSelect={async (format) => {
        if (paper) await runDownloadAndShare(() => downloadTestPaper({ paper_id: paper.id, format, mode }));
      }}
    />
  );
}
