/*
 * Keeps one page number for the list of pictures and the bar at the foot. Scrolling sets it
 * through onPage; the bar sets it through goTo, which also moves the list by its ref.
 */
import { useRef, useState } from 'react';
import { Loaded, NOTHING_YET, Screen } from '@/components/ui';
import { isAwaited, type Load } from '@/lib/load';
import { PageBar } from './PageBar';
import { PageList, type PageListHandle } from './PageList';

type Props = { title: string; load: Load<string[]> };

/** A screen on which a document is read by the pictures of its pages. */
export function PageReader({ title, load }: Props) {
  const count = load.data?.length ?? 0;
  const list = useRef<PageListHandle>(null);
  const [page, setPage] = useState(1);
  // The number is set here as well, because the list reports no pages during the first 500 ms of a
  // jump.
  const goTo = (next: number) => {
    list.current?.goTo(next);
    setPage(next);
  };
  return (
    <Screen
      title={title}
      subtitle={isAwaited(load) ? NOTHING_YET : count ? `共 ${count} 页` : undefined}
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
