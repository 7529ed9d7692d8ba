import { downloadContentExport } from '@/lib/api/library';
import { runDownloadAndShare } from '@/lib/downloads';
import { savePhoto } from '@/lib/platform/album';
import { writeToCache } from '@/lib/platform/cache';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { Tool } from './Toolbar';

type Props = {
  contentId: number;
  /** The map as the bytes of a PNG. */
  photograph: () => Uint8Array;
};

/** Ways to take a map home: as a picture, and in the formats of other programs. */
export function ExportTools({ contentId, photograph }: Props) {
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
  return (
    <>
      <Tool title="导出PNG" label="导出为PNG" kind="main" busy={picture.busy} onPress={picture.run} />
      <FileTool contentId={contentId} format="pdf" title="PDF" />
      <FileTool contentId={contentId} format="opml" title="OPML" />
      <FileTool contentId={contentId} format="xmind" title="XMind" />
    </>
  );
}

function FileTool({ contentId, format, title }: { contentId: number; format: string; title: string }) {
  const { busy, run } = useBusy(() =>
    runDownloadAndShare(() => downloadContentExport({ content_id: contentId, format }), {
      dialogTitle: '导出思维导图',
    }),
  );
  return <Tool title={title} label={`导出${title}`} busy={busy} onPress={run} />;
}
