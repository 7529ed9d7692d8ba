import { Library } from '@/components/library/Library';
import { Daylight, SignedIn } from '@/components/ui';
import { useTextParam } from '@/lib/route-params';

export default function FilesScreen() {
  const tab = useTextParam('tab').trim();
  const kind = useTextParam('kind').trim();
  return (
    <Daylight>
      <SignedIn title="内容管理">
        <Library key={`${tab} ${kind}`} tab={tab} kind={kind} />
      </SignedIn>
    </Daylight>
  );
}
