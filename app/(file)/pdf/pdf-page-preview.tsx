import { useRef, useState } from 'react';
import { PageBar } from '@/components/document/PageBar';
import { PageList, type PageListHandle } from '@/components/document/PageList';
import { Loaded, Screen } from '@/components/ui';
import { useDocumentPages } from '@/lib/library/document-pages';
import { useIntParam, useTextParam } from '@/lib/route-params';

export default function PdfPagePreviewPage() {
  const load = useDocumentPages(useTextParam('pagesJson'), useIntParam('sourceId'));
  const count = load.data?.length ?? 0;
  const list = useRef<PageListHandle>(null);
  const [page, setPage] = useState(1);
  const goTo = (next: number) => {
    list.current?.goTo(next);
    setPage(next);
  };
  return (
    <Screen
      title="PDF 原文"
      subtitle={count ? `共 ${count} 页` : load.data || load.error ? undefined : '\u3000'}
      foot={count ? <PageBar page={page} count={count} onGo={goTo} /> : undefined}
    >
      <Loaded
        load={load}
        empty={{ icon: 'document-outline', title: '暂无预览内容', description: 'PDF 页面图片尚未生成' }}
      >
        {(pages) => <PageList ref={list} pages={pages} onPage={setPage} />}
      </Loaded>
    </Screen>
  );
}
