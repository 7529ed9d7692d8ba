import { Library } from '@/components/library/Library';
import { Scheme, SignedIn } from '@/components/ui';
import { useTextParam } from '@/lib/route-params';

export default function FilesScreen() {
  const tab = useTextParam('tab').trim();
  const kind = useTextParam('kind').trim();
  return (
    <Scheme dark={false}>
      <SignedIn title="内容管理">
        <Library key={`${tab} ${kind}`} tab={tab} kind={kind} />
      </SignedIn>
    </Scheme>
  );
}
