import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { MarketHits } from '@/components/discover/MarketHits';
import { SearchHeader } from '@/components/discover/SearchHeader';
import { Card, EmptyState, ListRow, Loaded } from '@/components/ui';
import { searchMarket, shareCodeIn } from '@/lib/discover/search';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { useTextParam } from '@/lib/route-params';
import { useCalmed } from '@/lib/use-calmed';

type Words = { placeholder: string; hint: string };
const ALL: Words = {
  placeholder: '搜索课程、题库标题与简介…',
  hint: '输入关键词，同时匹配学习市场的课程与练习市场的题库。朋友发来的翎学口令也粘贴在这里',
};
const NARROWED: Record<string, Words> = {
  course: {
    placeholder: '搜索课程标题与简介…',
    hint: '输入关键词，搜索公开课程（与发现页「课程」一致）',
  },
  practice: {
    placeholder: '搜索题库标题与简介…',
    hint: '输入关键词，搜索公开题库（与发现页「题库」一致）',
  },
};
const CALM = 350;

export default function MarketSearchScreen() {
  const type = useTextParam('type');
  const first = useTextParam('q').trim();
  const { placeholder, hint } = NARROWED[type] ?? ALL;
  const [typed, setTyped] = useState(first);
  const keyword = useCalmed(typed.trim(), CALM);
  // A reload finds it again.
  useEffect(() => router.setParams({ q: keyword }), [keyword]);
  const code = shareCodeIn(keyword);
  const person = usePerson();
  const hits = useLoad(
    searchMarket,
    keyword && !code && person !== undefined && { type, keyword, viewer: person?.id ?? null },
  );
  return (
    <SearchHeader placeholder={placeholder} value={typed} onChange={setTyped}>
      {code ? (
        <Card style={{ margin: 16 }}>
          <ListRow
            icon="folder-open-outline"
            title="打开朋友分享的文件夹"
            subtitle={`口令 ${code}`}
            onPress={() => openPath('/folder/shared/[token]', { token: code })}
          />
        </Card>
      ) : keyword ? (
        <Loaded load={hits}>{(found) => <MarketHits hits={found} keyword={keyword} />}</Loaded>
      ) : (
        <EmptyState icon="search" title="搜索公开内容" description={hint} />
      )}
    </SearchHeader>
  );
}
