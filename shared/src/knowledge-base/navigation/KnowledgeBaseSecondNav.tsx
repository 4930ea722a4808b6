/** The sidebar's panel while the knowledge base is open. */
export const KnowledgeBaseSecondNav = () => null;
