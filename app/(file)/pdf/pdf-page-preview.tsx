import { PageReader } from '@/components/document/PageReader';
import { useDocumentPages } from '@/lib/library/document-pages';
import { useIntParam, useTextParam } from '@/lib/route-params';

export default function PdfPagePreviewPage() {
  const load = useDocumentPages(useTextParam('pagesJson'), useIntParam('sourceId'));
  return <PageReader title="PDF 原文" load={load} />;
}
