import { downloadContentExport } from '@/lib/api/library';
import { runDownloadAndShare } from '@/lib/downloads';
import { savePhoto } from '@/lib/platform/album';
import { writeToCache } from '@/lib/platform/cache';
import { alert, confirm } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { Tool } from './Toolbar';

type Props = {
  contentId: number;
  /** It isn't saved as it is shown. */
  isChanged: boolean;
  /** The map as the bytes of a PNG. */
  photograph: () => Uint8Array;
};

/** Ways to take a map home: as a picture, and in the formats of other programs. */
export function ExportTools({ contentId, isChanged, photograph }: Props) {
  const picture = useBusy(async () => {
    // A large map takes a while, and by then the tool shows that.
    await new Promise((resolve) => setTimeout(resolve, 50));
    const filename = `mindmap_${Date.now()}.png`;
    try {
      const uri = writeToCache(filename, photograph());
      const place = await savePhoto({ uri, filename, mimeType: 'image/png' });
      alert('已保存', `图片已写入${place}`);
    } catch {
      alert('导出失败', '请重试或检查相册权限');
    }
  });
  const map = { contentId, isChanged };
  return (
    <>
      <Tool title="导出PNG" label="导出为PNG" kind="main" busy={picture.busy} onPress={picture.run} />
      <FileTool {...map} format="pdf" title="PDF" />
      <FileTool {...map} format="opml" title="OPML" />
      <FileTool {...map} format="xmind" title="XMind" />
    </>
  );
}

type FileProps = Omit<Props, 'photograph'> & { format: string; title: string };

/** The server makes these, and knows the map as it was saved. */
function FileTool({ contentId, isChanged, format, title }: FileProps) {
  const { busy, run } = useBusy(async () => {
    const question = '修改还没有保存，导出的会是上次保存的脑图。';
    if (isChanged && !(await confirm('有未保存的修改', question, { yes: '仍然导出' }))) return;
    await runDownloadAndShare(() => downloadContentExport({ content_id: contentId, format }), {
      dialogTitle: '导出思维导图',
    });
  });
  return <Tool title={title} label={`导出${title}`} busy={busy} onPress={run} />;
}
