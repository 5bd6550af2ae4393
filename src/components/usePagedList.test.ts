import { expect, it } from 'vitest'
import { Told } from '@/common/reply'
import { usePagedList } from './usePagedList'

const page = (list: number[], hasNextPage = true) => ({
  code: 200,
  success: true,
  message: '',
  data: { list, hasNextPage },
})

it('asks for a failed page again, and for one page at a time', async () => {
  const asked: number[] = []
  const list = usePagedList<number>(async ({ pageNum }) => {
    asked.push(pageNum)
    if (asked.length === 2) throw new Told()
    return page([pageNum], pageNum < 3)
  })
  await Promise.all([list.reload(), list.next()])
  await list.next()
  expect(list).toMatchObject({ rows: [1], failed: true })
  await Promise.all([list.next(), list.next()])
  await list.next()
  await list.next()
  expect(asked).toEqual([1, 2, 2, 3])
  expect(list).toMatchObject({ rows: [1, 2, 3], ended: true })
})

it('drops what was asked for an earlier tab', async () => {
  const answers: ((rows: number[]) => void)[] = []
  const list = usePagedList<number>(() => new Promise((done) => answers.push((rows) => done(page(rows)))))
  const first = list.reload()
  const second = list.restart()
  answers[1]?.([20])
  await second
  answers[0]?.([10])
  await first
  expect(list.rows).toEqual([20])
})

it('brings all shown pages anew at once', async () => {
  let version = 1
  const list = usePagedList<string>(
    async ({ pageNum }) => ({ ...page([]), data: { list: [`${pageNum}.${version}`], hasNextPage: true } }),
    { pageSize: 1 },
  )
  await list.reload()
  await list.next()
  version = 2
  const refreshed = list.refresh()
  expect(list.rows).toEqual(['1.1', '2.1'])
  await refreshed
  await list.next()
  expect(list.rows).toEqual(['1.2', '2.2', '3.2'])
})

it.each([
  [{ list: [1], pages: 1 }, true],
  [{ list: [1], isLastPage: false }, false],
  [{ records: [1], total: 11 }, false],
  [{ records: [], total: 11 }, true],
  [{ rows: [1], totalPage: 1 }, true],
  [[1, 2], true],
  [null, true],
])('knows from %o whether the list has ended', async (data, ended) => {
  const list = usePagedList<number>(async () => ({ ...page([]), data }))
  await list.reload()
  expect(list.ended).toBe(ended)
})
