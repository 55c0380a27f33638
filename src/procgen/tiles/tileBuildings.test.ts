import { describe, expect, test } from 'vitest'
import type { BuildingRecord } from '../records'
import { applyBuildingBudget, applyRoofFeatureBudget, BUILDING_BUDGET, ROOF_FEATURE_BUDGET } from './tileBuildings'

/** `parts` records of one building. */
const build = (name: number, parts: number, yTop: number): BuildingRecord[] =>
  Array.from({ length: parts }, () => ({
    poly: [{ x: 10 * name, z: 0 }],
    yBottom: 0,
    yTop,
    materialIndex: 0,
    roofIndex: 0,
    angle: 0,
    seedFract: name / 10000,
    levelCount: 1,
    floorHeight: 3,
  }))
const many = (count: number, parts: number, yTop: number, from = 0) =>
  Array.from({ length: count }, (_, i) => build(from + i, parts, yTop)).flat()
const names = (records: BuildingRecord[]) => new Set(records.map((record) => record.seedFract))

describe('a tile with too many buildings', () => {
  test('keeps all of them up to its budget', () => {
    const list = many(BUILDING_BUDGET, 1, 9)
    expect(applyBuildingBudget(list, 1)).toBe(list)
  })

  test('keeps tall ones first, leaves room for the others, and never keeps a building in part', () => {
    const kept = applyBuildingBudget([...many(1000, 1, 9), ...many(500, 3, 60, 2000)], 1)
    const tall = kept.filter((record) => record.yTop === 60)
    expect(kept.length).toBeLessThanOrEqual(BUILDING_BUDGET)
    expect(tall.length).toBe(774) // 62 % of the budget are 775 parts, and each building has three
    expect(tall.length).toBe(3 * names(tall).size)
    expect(kept.length - tall.length).toBe(BUILDING_BUDGET - 774)
  })

  test('drops the roof features of dropped buildings', () => {
    const standing = many(300, 1, 9)
    const features = applyRoofFeatureBudget(standing, many(600, 2, 12), 1)
    expect(features).toHaveLength(ROOF_FEATURE_BUDGET)
    expect([...names(features)].every((name) => names(standing).has(name))).toBe(true)
  })
})
